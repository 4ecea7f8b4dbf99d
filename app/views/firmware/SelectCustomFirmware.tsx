/*
 * Leads through downloading, choosing and installing a firmware file. A chosen file is read and
 * its header checked against the device; bytes that pass enable the install button, which hands
 * them to `onSuccess`. Choosing another file withdraws the earlier bytes before the new ones are
 * read.
 */
import { Button } from '@orvel/components';
import { Translation } from '@orvel/content';
import { useRef, useState } from 'react';
import { DropZone } from '../../components/common/DropZone.tsx';
import { LinkButton } from '../../components/common/LinkButton.tsx';
import type { DropZoneOptions } from '../../components/common/useDropZone.ts';
import { NumberedSteps } from '../../components/setup/NumberedSteps.tsx';
import type { AppDevice } from '../../state/AppDevice.ts';
import { URLS } from '../../tables/URLS.ts';
import { validateFirmwareHeader } from '../../utils/firmware/validateFirmwareHeader.ts';

export const SelectCustomFirmware = ({
  device,
  onSuccess,
}: {
  device?: AppDevice;
  onSuccess(bytes: ArrayBuffer): void;
}) => {
  const [bytes, setBytes] = useState<ArrayBuffer>();
  /** Only the file whose name is shown may be installed. */
  const named = useRef<File>(undefined);

  // Also called for a rejected file, so that a good file chosen before can't be installed under
  // the new name.
  const name = (file?: File) => {
    named.current = file;
    setBytes(undefined);
  };
  const read: DropZoneOptions['onSelect'] = async (file, setError) => {
    name(file);
    // A file that can't be read becomes an empty buffer and goes through the same header check.
    const content = await file.arrayBuffer().catch(() => new ArrayBuffer(0));
    // Reading takes time: if A is still being read when B is chosen, `named` holds B and the
    // result of A is dropped.
    if (named.current !== file) return;
    const id = validateFirmwareHeader(content, device);
    if (id) setError({ id });
    else setBytes(content);
  };

  return (
    <NumberedSteps
      steps={[
        {
          title: <Translation id="TR_CUSTOM_FIRMWARE_TITLE_DOWNLOAD" />,
          content: (
            <LinkButton
              variant="tertiary"
              icon="EXTERNAL_LINK"
              alignIcon="right"
              href={URLS.FIRMWARE_BINARIES_URL}
            >
              <Translation id="TR_CUSTOM_FIRMWARE_BUTTON_DOWNLOAD" />
            </LinkButton>
          ),
        },
        {
          title: <Translation id="TR_CUSTOM_FIRMWARE_TITLE_UPLOAD" />,
          content: <DropZone accept=".bin" onSelect={read} onReject={name} />,
        },
        {
          title: <Translation id="TR_CUSTOM_FIRMWARE_TITLE_INSTALL" />,
          content: (
            <Button
              isDisabled={!bytes}
              data-test="@firmware/custom-install-button"
              onClick={() => bytes && onSuccess(bytes)}
            >
              <Translation id="TR_CUSTOM_FIRMWARE_BUTTON_INSTALL" />
            </Button>
          ),
        },
      ]}
    />
  );
};
