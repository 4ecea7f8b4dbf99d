import { type ReactNode, useState } from 'react';
import { Button, Modal, type ModalProps, P } from '../index.ts';
import { Row, Sample, Section } from './Section.tsx';

const dialogs: { name: string; props: ModalProps }[] = [
  {
    name: 'large, cancelable',
    props: {
      heading: 'Receive Bitcoin',
      cancelable: true,
      description: 'Compare the address with the one on your device.',
    },
  },
  {
    name: 'small, with progress',
    props: {
      heading: 'Set up',
      size: 'small',
      cancelable: true,
      totalProgressBarSteps: 4,
      currentProgressBarStep: 2,
    },
  },
  { name: 'tiny, without a heading', props: { size: 'tiny', cancelable: true, 'aria-label': 'Confirm' } },
  { name: 'beside the guide', props: { heading: 'Passphrase', cancelable: true, guideOpen: true } },
];

const Dialog = ({ name, props, children }: { name: string; props: ModalProps; children?: ReactNode }) => {
  const [isOpen, setIsOpen] = useState(false);
  const close = () => setIsOpen(false);
  return (
    <Sample name={name}>
      <Button variant="secondary" onClick={() => setIsOpen(true)}>
        Open
      </Button>
      {isOpen && (
        <Modal
          {...props}
          onCancel={close}
          bottomBar={
            <Button fullWidth onClick={close}>
              Continue
            </Button>
          }
        >
          {children}
        </Modal>
      )}
    </Sample>
  );
};

export const Overlays = () => (
  <Section title="Overlays">
    <Row>
      {dialogs.map((dialog) => (
        <Dialog key={dialog.name} {...dialog}>
          <P>Only the address that your device shows is yours.</P>
        </Dialog>
      ))}
    </Row>
  </Section>
);
