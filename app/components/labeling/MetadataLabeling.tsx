/*
 * Shows a label and lets the user change it in place. Which editor is open is kept in the global
 * state as the `defaultValue` of its payload, so at most one id is being edited at a time. A click
 * on the button or menu entry sets that id, first starting the set-up of labeling if keys or a
 * provider are lacking. `LabelEditor` then takes the label's place, and its text goes to
 * `useLabelSave`, which reports progress and result back to this component.
 */
import { Button, cx, Dropdown, Icon } from '@orvel/components';
import { type MessageId, Translation, useTranslation } from '@orvel/content';
import { type ReactNode, useRef } from 'react';
import { initMetadata } from '../../actions/labeling/initMetadata.ts';
import { setEditing } from '../../actions/labeling/metadataActions.ts';
import { useActions } from '../../hooks/useActions.ts';
import { useSelector } from '../../hooks/useSelector.ts';
import type { MetadataAddPayload } from '../../state/MetadataState.ts';
import { findAccountDevice } from '../../utils/device/findAccountDevice.ts';
import { getDiscoveryForDevice } from '../../utils/discovery/getDiscovery.ts';
import { isDiscoveryRunning } from '../../utils/discovery/getDiscoveryStatus.ts';
import { LabelEditor } from './LabelEditor.tsx';
import styles from './MetadataLabeling.module.css';
import { useLabelSave } from './useLabelSave.ts';

interface MenuEntry {
  key: string;
  label: ReactNode;
  callback(): void;
}

export interface MetadataLabelingProps {
  /** Its value is the current label. */
  payload: MetadataAddPayload;
  /** Shown while there is no label. */
  defaultVisibleValue?: ReactNode;
  /** Further entries in the menu of an output's label. */
  dropdownOptions?: MenuEntry[];
  /** Offers no editor. */
  isDisabled?: boolean;
}

/**
 * The record type demands both texts for each payload type, so a new type won't compile until it
 * has them.
 */
const TEXTS: Record<MetadataAddPayload['type'], Record<'add' | 'edit', MessageId>> = {
  outputLabel: { add: 'TR_LABELING_ADD_OUTPUT', edit: 'TR_LABELING_EDIT_OUTPUT' },
  addressLabel: { add: 'TR_LABELING_ADD_ADDRESS', edit: 'TR_LABELING_EDIT_ADDRESS' },
  accountLabel: { add: 'TR_LABELING_ADD_ACCOUNT', edit: 'TR_LABELING_EDIT_ACCOUNT' },
  walletLabel: { add: 'TR_LABELING_ADD_WALLET', edit: 'TR_LABELING_EDIT_WALLET' },
};

interface ButtonLikeLabelProps {
  label: string;
  /** What it stands for. */
  detail: ReactNode;
  /** Without any it is no button. */
  options: MenuEntry[];
}

/**
 * The tag of an output's label. It opens a menu if there are entries for one and is plain text
 * otherwise, so that the keyboard doesn't stop at a button that does nothing.
 */
const ButtonLikeLabel = ({ label, detail, options }: ButtonLikeLabelProps) => {
  const content = (
    <>
      <Icon icon="TAG" size={12} color="var(--TYPE_DARK_GREY)" />
      <span className={styles.label}>{label}</span>
      {detail && <span className={styles.detail}>{detail}</span>}
    </>
  );
  if (!options.length) return <span className={styles.tag}>{content}</span>;
  return (
    <Dropdown className={styles.menu} alignMenu="top-left" offset={4} items={[{ key: 'label', options }]}>
      <button type="button" className={styles.tag}>
        {content}
      </button>
    </Dropdown>
  );
};

/** The label of a wallet, an account, an output or an address, with the way to change it. */
export const MetadataLabeling = ({
  payload,
  defaultVisibleValue,
  dropdownOptions = [],
  isDisabled,
}: MetadataLabelingProps) => {
  const { type, defaultValue } = payload;
  const actions = useActions({ initMetadata, setEditing });
  const { translationString } = useTranslation();
  // This `value` is used below in place of `payload.value`: during a save it is already the new
  // text, and after a failed one it is the payload's label again.
  const { save, isPending, isSaved, value } = useLabelSave(payload);
  const wrapper = useRef<HTMLSpanElement>(null);
  const { isReady, isEditable, isOpen, isInitiating, isDiscovering } = useSelector((state) => {
    const { enabled, provider, editing, initiating } = state.metadata;
    // A wallet's label belongs to the device found from the payload, which need not be the
    // selected one. The other labels go by the selected device.
    const device =
      payload.type === 'walletLabel' ? findAccountDevice(payload, state.devices) : state.orvel.device;
    // With keys at hand a label can be edited while the device is unplugged. Without them the
    // device has to be connected, because the keys must come from it first.
    const hasKeys = device?.metadata.status === 'enabled';
    return {
      isReady: enabled && hasKeys && !!provider,
      isEditable: !isDisabled && (hasKeys || !!device?.connected),
      isOpen: editing === defaultValue,
      isInitiating: initiating,
      isDiscovering: isDiscoveryRunning(getDiscoveryForDevice(state)),
    };
  });
  // Follows the text being saved, so the wording changes between adding and editing as soon as a
  // text is submitted.
  const action = translationString(TEXTS[type][value ? 'edit' : 'add']);
  const isBusy = isInitiating || isDiscovering || isPending;
  const isTag = type === 'outputLabel';

  const edit = () => {
    // The device is taken, and can't be asked for a key.
    if (!isReady && isDiscovering) return;
    // Isn't awaited: the id is set at once, and the editor appears when `isInitiating` has ended.
    // A set-up that already runs isn't started twice, and the click then only chooses which label
    // opens.
    if (!isReady && !isInitiating) void actions.initMetadata(true);
    actions.setEditing(defaultValue);
  };

  const close = () => {
    // The keyboard goes on from here.
    wrapper.current?.focus({ preventScroll: true });
    // Must come after the focus has moved. It removes the editor, and the browser would drop the
    // focus to the page if the input still held it.
    actions.setEditing();
  };

  // Empty when the label can't be edited now. An output's tag may then still offer
  // `dropdownOptions`, but `isDisabled` takes those away as well.
  const editEntry = isEditable ? [{ key: 'edit-label', label: action, callback: edit }] : [];
  // A labelled output has its edit entry in the tag's menu, so the separate button is left out. It
  // returns during a save or the set-up, when it serves as the loading sign.
  const hasMenu = isTag && !!value && !isPending && !isInitiating;
  return (
    <span
      ref={wrapper}
      tabIndex={-1}
      className={styles.wrapper}
      data-test={`@metadata/${type}/${defaultValue}`}
    >
      {isEditable && isOpen && !isInitiating ? (
        <LabelEditor
          originalValue={value}
          placeholder={defaultVisibleValue}
          name={action}
          hasIcon={isTag}
          onSubmit={(text) => void save(text)}
          onClose={close}
        />
      ) : (
        <>
          {isTag && value ? (
            <ButtonLikeLabel
              label={value}
              detail={defaultVisibleValue}
              options={isDisabled ? [] : [...editEntry, ...dropdownOptions]}
            />
          ) : (
            <span className={styles.label}>{value || defaultVisibleValue}</span>
          )}
          {isEditable && !isSaved && !hasMenu && (
            <Button
              variant="tertiary"
              icon="TAG"
              isLoading={isBusy}
              className={cx(styles.action, (isPending || isOpen) && styles.shown)}
              onClick={(event) => {
                // The label may sit in a row or link that reacts to clicks; editing must not
                // trigger that too.
                event.stopPropagation();
                edit();
              }}
            >
              {isInitiating ? <Translation id="TR_LOADING" /> : action}
            </Button>
          )}
          {isSaved && (
            <span role="status" className={styles.saved}>
              <Icon icon="CHECK" size={12} color="var(--TEXT_GREEN)" />
              <Translation id="TR_LABELING_EDITED_LABEL" />
            </span>
          )}
        </>
      )}
    </span>
  );
};
