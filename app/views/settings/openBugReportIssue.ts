/*
 * Opens a new issue in the browser with a form already filled in with the app version, the
 * environment and the device.
 */
import type { AppDevice } from '../../state/AppDevice.ts';
import { APP_VERSION, COMMIT_HASH } from '../../tables/RENDERER_CONSTANTS.ts';
import { URLS } from '../../tables/URLS.ts';
import { getDeviceModel, getFirmwareVersion, isBitcoinOnly } from '../../utils/device/deviceTraits.ts';
import {
  getNavigatorPlatform,
  getScreenHeight,
  getScreenWidth,
  getUserAgent,
} from '../../utils/env/environment.ts';

/**
 * Yields an empty string when there is no device or its features are unknown, which leaves the
 * Device line blank.
 */
const describeDevice = (device?: AppDevice) =>
  device?.features
    ? `model ${getDeviceModel(device)} ${getFirmwareVersion(device)} ${isBitcoinOnly(device) ? 'Bitcoin only' : 'regular'}`
    : '';

export const openBugReportIssue = (device?: AppDevice): void => {
  // The lines stay at the left margin because indentation would become part of the issue text.
  const body = `
**Describe the bug**
A clear and concise description of what the bug is.

**Steps to reproduce:**
1. a
2. b
3. c

**Info:**
 - Orvel version: desktop ${APP_VERSION} (${COMMIT_HASH})
 - Browser: ${getUserAgent()}
 - OS: ${getNavigatorPlatform()}
 - Screen: ${getScreenWidth()}x${getScreenHeight()}
 - Device: ${describeDevice(device)}

**Expected result:**
A clear and concise description of what you expected to happen.

**Actual result:**
A clear and concise description of what actually happens.

**Screenshots:**
Insert here.

**Note(s):**
Add any other context about the problem here.
`;
  // URLSearchParams escapes the line breaks and symbols of the body. The opened page gets no
  // reference to this window and no referrer.
  window.open(`${URLS.ORVEL_ISSUE_URL}?${new URLSearchParams({ body })}`, '_blank', 'noopener,noreferrer');
};
