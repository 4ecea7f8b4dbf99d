/*
 * Runs the header check over the kinds of image and firmware versions on both sides of the 1.8
 * limit, with undefined for an accepted file.
 */
import { expect, test } from 'vitest';
import { createFeatures } from '../../testing/records.ts';
import { validateFirmwareHeader } from './validateFirmwareHeader.ts';

/**
 * Padding puts the second mark at offset 256, where the check looks for an embedded image.
 */
const EMBEDDED = `${'QVXR'.padEnd(256)}QVXF`;

test.each([
  [EMBEDDED, 1, 6, undefined],
  [EMBEDDED, 1, 10, undefined],
  ['QVXR', 1, 7, undefined],
  ['QVXR', 1, 8, 'TR_FIRMWARE_VALIDATION_TOO_OLD'],
  ['QVXF', 1, 7, 'TR_FIRMWARE_VALIDATION_ILVAR_V2'],
  ['QVXF', 1, 8, undefined],
  ['QVXF', 2, 8, 'TR_FIRMWARE_VALIDATION_UNMATCHING_DEVICE'],
  ['QVXV', 1, 10, 'TR_FIRMWARE_VALIDATION_UNMATCHING_DEVICE'],
  ['QVXV', 2, 4, undefined],
  ['QVX', 2, 4, 'TR_FIRMWARE_VALIDATION_UNRECOGNIZED_FORMAT'],
])('header %# on a device', (header, major_version, minor_version, expected) => {
  const device = { features: createFeatures({ major_version, minor_version }) };
  expect(validateFirmwareHeader(new TextEncoder().encode(header).buffer, device)).toBe(expected);
});
