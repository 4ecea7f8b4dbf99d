import { Icon } from '@orvel/components';
import { useTranslation } from '@orvel/content';
import { type KeyboardEvent, type ReactNode, useEffect, useRef, useState } from 'react';
import styles from './LabelEditor.module.css';

interface Props {
  originalValue?: string;
  /** Stands in the empty field. */
  placeholder: ReactNode;
  /** Names the field. */
  name: string;
  hasIcon: boolean;
  /** Only a changed text is submitted. */
  onSubmit(text: string): void;
  onClose(): void;
}

/** Edits a label in its place. The old text is selected, so that the first key replaces it. */
export const LabelEditor = ({ originalValue = '', placeholder, name, hasIcon, onSubmit, onClose }: Props) => {
  const { translationString } = useTranslation();
  const field = useRef<HTMLInputElement>(null);
  // Not the prop: a refresh may change that, and an untouched field would then bring the old label back.
  const [firstText] = useState(originalValue);
  const [text, setText] = useState(firstText);

  useEffect(() => {
    field.current?.focus();
    field.current?.select();
  }, []);

  const submit = () => {
    if (text !== firstText) onSubmit(text.trim());
    onClose();
  };

  const onKeyDown = (event: KeyboardEvent) => {
    // Neither the row nor a dialog around it hears these keys.
    event.stopPropagation();
    if (event.nativeEvent.isComposing) return;
    const isInField = event.target === field.current;
    if (event.key === 'Escape') onClose();
    else if (event.key === 'Enter' && isInField) submit();
    else if (event.key === 'Tab' && isInField) field.current?.setSelectionRange(text.length, text.length);
    else return;
    event.preventDefault();
  };

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only hears what its field and buttons get
    <span className={styles.editor} onKeyDown={onKeyDown} onClick={(event) => event.stopPropagation()}>
      {hasIcon && <Icon icon="TAG" size={12} color="var(--TYPE_DARK_GREY)" />}
      <span className={styles.field}>
        {!text && (
          <span className={styles.placeholder} aria-hidden>
            {placeholder}
          </span>
        )}
        <input
          ref={field}
          value={text}
          aria-label={name}
          autoComplete="off"
          spellCheck={false}
          data-test="@metadata/input"
          onChange={({ target }) => setText(target.value)}
        />
      </span>
      <Icon
        icon="CHECK"
        size={14}
        color="var(--TEXT_GREEN)"
        aria-label={translationString('TR_CONFIRM')}
        onClick={submit}
      />
      <Icon
        icon="CROSS"
        size={14}
        hoverColor="var(--TYPE_DARK_GREY)"
        aria-label={translationString('TR_CANCEL')}
        onClick={onClose}
      />
    </span>
  );
};
