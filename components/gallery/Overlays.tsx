/*
 * Shows what floats above or interrupts the page: dialogs, device prompts, menus, tooltips and
 * date ranges. Dialog samples come from a table of props, and each one owns its open state, so
 * opening one leaves the others alone. The menus share one list of items. The date range reports
 * its result by rewriting the caption of its own sample, the only state held by the section
 * component itself.
 */
import { useState } from 'react';
import {
  Button,
  ConfirmOnDevice,
  Dropdown,
  type DropdownGroup,
  Icon,
  Input,
  Link,
  Modal,
  type ModalProps,
  P,
  Timerange,
  Tooltip,
} from '../index.ts';
import styles from './Overlays.module.css';
import { Row, Sample, Section } from './Section.tsx';

/**
 * The name is both the caption and the React key, so it must be unique. Children are optional:
 * only the passphrase entry brings its own, and the others get the default sentence in Dialog.
 */
const dialogs: { name: string; props: ModalProps }[] = [
  {
    name: 'large, cancelable, with a header',
    props: {
      header: <ConfirmOnDevice title="Check your device" brenikModel={2} animated />,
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
  {
    name: 'beside the guide, with a field',
    props: {
      heading: 'Passphrase',
      cancelable: true,
      guideOpen: true,
      children: <Input noTopLabel noError aria-label="Passphrase" type="password" />,
    },
  },
];

/**
 * Spreads the table's props first, so onCancel and bottomBar written after them win over entries
 * of the same name. The nested children win over props.children too, which is why the fallback has
 * to read props.children explicitly.
 */
const Dialog = ({ name, props }: { name: string; props: ModalProps }) => {
  // The modal is mounted only while this is true, so closing it drops its inner state: a
  // passphrase typed into the field is gone at the next opening.
  const [isOpen, setIsOpen] = useState(false);
  // Shared by the modal's own cancel and the Continue button, so both ways out end in the same
  // state.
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
          {props.children ?? <P>Only the address that your device shows is yours.</P>}
        </Modal>
      )}
    </Sample>
  );
};

/**
 * Used by four dropdowns, so a change here shows in each of them. Between them the options cover a
 * plain entry, one with a right icon and a callback, a disabled one and one with a separator
 * before it. Keys have to be unique within their group.
 */
const items: DropdownGroup[] = [
  {
    key: 'account',
    label: 'Account',
    options: [
      { key: 'rename', label: 'Rename', icon: 'PENCIL' },
      { key: 'export', label: 'Export', icon: 'DOWNLOAD', iconRight: 'ARROW_RIGHT', callback: () => false },
      { key: 'sign', label: 'Sign a message', icon: 'SIGNATURE', isDisabled: true },
      { key: 'remove', label: 'Remove', icon: 'CANCEL', separatorBefore: true },
    ],
  },
];

/**
 * A constant outside the component keeps the same object across renders; only the tooltip with a
 * title and links uses it.
 */
const readMore = { link: 'https://example.org', text: 'Learn more' };

export const Overlays = () => {
  // Doubles as the caption of the first Timerange. Months count from 0 in the Date constructor, so
  // its days are 6 and 22 February 2024; submitted unchanged, they read 'Tue Feb 06 2024 to Thu
  // Feb 22 2024'. Cancelling replaces the caption as well.
  const [range, setRange] = useState('No days chosen');
  // The two stepped prompts have three steps. An activeStep of 2 marks two of them as done, and 4
  // lies past the last step, so the success text appears instead. Their empty onCancel is what
  // brings up the cancel button, which the first prompt lacks. The menu appended to document.body
  // reads document while rendering, so this component needs a browser.
  return (
    <>
      <Section title="Dialogs">
        <Row>
          {dialogs.map((dialog) => (
            <Dialog key={dialog.name} {...dialog} />
          ))}
        </Row>
        <Row>
          <Sample name="ConfirmOnDevice">
            <ConfirmOnDevice title="Check your device" brenikModel={1} />
          </Sample>
          <Sample name="two of three steps done">
            <ConfirmOnDevice
              title="Check the outputs"
              brenikModel={2}
              steps={3}
              activeStep={2}
              onCancel={() => {}}
            />
          </Sample>
          <Sample name="all done">
            <ConfirmOnDevice
              title="Check the outputs"
              brenikModel={2}
              steps={3}
              activeStep={4}
              successText="Confirmed"
              onCancel={() => {}}
            />
          </Sample>
        </Row>
      </Section>
      <Section title="Menus and tooltips">
        <Row>
          <Sample name="Dropdown">
            <Dropdown items={items} />
          </Sample>
          <Sample name="of a button, above it">
            <Dropdown items={items} alignMenu="top-left" masterLink={{ label: 'All', icon: 'ARROW_RIGHT' }}>
              <Button variant="tertiary" icon="ARROW_DOWN" alignIcon="right">
                Account
              </Button>
            </Dropdown>
          </Sample>
          <Sample name="where it is clicked">
            <Dropdown items={items} absolutePosition appendTo={document.body}>
              <Button variant="tertiary">Account</Button>
            </Dropdown>
          </Sample>
          <Sample name="disabled">
            <Dropdown items={items} isDisabled />
          </Sample>
          <Sample name="Tooltip">
            <Tooltip content="Blocks that include your transaction" dashed>
              <span>Confirmations</span>
            </Tooltip>
          </Sample>
          <Sample name="with a title and links">
            <Tooltip
              title="Fee"
              content="What miners get for including your transaction. A higher fee gets it through sooner."
              placement="bottom"
              openGuide={{
                node: (
                  <Link variant="nostyle" onClick={() => {}} className={styles.guide}>
                    <span>Learn</span>
                    <span>
                      <Icon icon="LIGHTBULB" size={12} color="var(--TYPE_ORANGE)" />
                    </span>
                  </Link>
                ),
              }}
              readMore={readMore}
              maxWidth={280}
            >
              <Icon icon="QUESTION" size={20} />
            </Tooltip>
          </Sample>
          <Sample name="rich">
            <Tooltip
              rich
              title="Discreet mode"
              content="Hides your balances."
              placement="right"
              cursor="pointer"
            >
              <Button variant="secondary" icon="DISCREET">
                Hide
              </Button>
            </Tooltip>
          </Sample>
        </Row>
      </Section>
      <Section title="Dates">
        <Row>
          <Sample name={range}>
            <Timerange
              startDate={new Date(2024, 1, 6)}
              endDate={new Date(2024, 1, 22)}
              onSubmit={(start, end) => setRange(`${start.toDateString()} to ${end.toDateString()}`)}
              onCancel={() => setRange('Cancelled')}
              ctaSubmit="Show"
              ctaCancel="Cancel"
            />
          </Sample>
          <Sample name="nothing chosen, in a menu">
            <Dropdown
              alignMenu="top-left"
              topPadding={0}
              bottomPadding={0}
              items={[
                {
                  key: 'range',
                  options: [
                    {
                      key: 'range',
                      noHover: true,
                      noPadding: true,
                      // The whole Timerange is the label of this one option, so clicks on its days
                      // bubble through the option. The callback does no work of its own and just
                      // returns false; results go to the Timerange's own handlers.
                      callback: () => false,
                      label: (
                        <Timerange
                          onSubmit={() => {}}
                          onCancel={() => {}}
                          ctaSubmit="Show"
                          ctaCancel="Cancel"
                        />
                      ),
                    },
                  ],
                },
              ]}
            >
              <Button variant="tertiary" icon="CALENDAR">
                Range
              </Button>
            </Dropdown>
          </Sample>
        </Row>
      </Section>
    </>
  );
};
