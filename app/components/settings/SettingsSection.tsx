/*
 * The building blocks of a settings page: a titled section with a card, rows inside it, and
 * controls of a common look. SectionItem puts a row together from a text column and an action
 * column and links the two by an id, so that a control without its own label can be named by the
 * row's title.
 */
import { Button, type ButtonProps, cx, Select, type SelectOption, type SelectProps } from '@orvel/components';
import { Translation } from '@orvel/content';
import { type ComponentProps, type ReactNode, useId } from 'react';
import { Card } from '../common/Card.tsx';
import { ExternalLink } from '../common/TorAwareLink.tsx';
import styles from './SettingsSection.module.css';

interface SettingsSectionProps {
  title: ReactNode;
  description?: ReactNode;
  /** Stand at the right of the title. */
  buttons?: ReactNode;
  children: ReactNode;
}

export const SettingsSection = ({ title, description, buttons, children }: SettingsSectionProps) => (
  <section className={styles.section}>
    <header className={styles.header}>
      <div className={styles.headings}>
        <h2 className={styles.heading}>{title}</h2>
        {description && <p className={styles.description}>{description}</p>}
      </div>
      {buttons}
    </header>
    <Card largePadding noVerticalPadding className={styles.card}>
      {children}
    </Card>
  </section>
);

/**
 * A caller's class is added to the row's own, as SectionItem does.
 */
export const SettingsRow = ({ className, ...rest }: ComponentProps<'div'>) => (
  <div {...rest} className={cx(styles.row, className)} />
);

interface TextColumnProps {
  /**
   * Set on the title's element, where aria-labelledby points to.
   */
  id: string;
  title: ReactNode;
  description?: ReactNode;
  learnMore?: string;
}

const TextColumn = ({ id, title, description, learnMore }: TextColumnProps) => (
  <div className={styles.text}>
    <div id={id} className={styles.title}>
      {title}
    </div>
    {description && <div className={styles.description}>{description}</div>}
    {learnMore && (
      <ExternalLink href={learnMore} size="small" className={styles.learnMore}>
        <Translation id="TR_LEARN_MORE" />
      </ExternalLink>
    )}
  </div>
);

/**
 * The class comes after the props, so a className passed in would be replaced.
 */
const ActionColumn = (props: ComponentProps<'div'>) => <div {...props} className={styles.actions} />;

interface SectionItemProps extends Omit<TextColumnProps, 'id'> {
  /** A control without words of its own takes the row's title for its name. */
  children?: ReactNode | ((name: { 'aria-labelledby': string }) => ReactNode);
}

/** One setting: what it is, and its control. */
export const SectionItem = ({ children, ...text }: SectionItemProps) => {
  // Unique for each rendered row, so titles on the same page don't clash. It is handed to children
  // when they are a function; plain children are rendered as they are.
  const id = useId();
  return (
    <SettingsRow className={styles.item}>
      <TextColumn id={id} {...text} />
      <ActionColumn>
        {typeof children === 'function' ? children({ 'aria-labelledby': id }) : children}
      </ActionColumn>
    </SettingsRow>
  );
};

/**
 * A caller can choose another variant, as the props come after it, but not another class.
 */
export const ActionButton = (props: ButtonProps & { 'data-test'?: string }) => (
  <Button variant="secondary" {...props} className={styles.button} />
);

/** Gives a field the width that the controls share. */
export const ActionField = ({ isWide, children }: { isWide?: boolean; children: ReactNode }) => (
  <div className={cx(styles.field, isWide && styles.wide)}>{children}</div>
);

/**
 * isWide is for the field around the select and is kept from Select itself. The presets come
 * before the props, so a caller can override them one by one.
 */
export const ActionSelect = <Option extends SelectOption>({
  isWide,
  ...props
}: SelectProps<Option> & { isWide?: boolean }) => (
  <ActionField isWide={isWide}>
    <Select variant="small" noTopLabel noError hideTextCursor useKeyPressScroll {...props} />
  </ActionField>
);
