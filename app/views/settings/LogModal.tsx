/*
 * Shows the log as JSON and lets the user copy it, export it or choose whether balance-related
 * data is left out. One string, built at each render, goes to the screen, the clipboard and the
 * file, so what is handed on is what was shown. The switch changes a setting in the store, which
 * renders the dialog again with new text.
 */
import { Button, Switch } from '@orvel/components';
import { Translation } from '@orvel/content';
import { getLog } from '../../actions/log/getLog.ts';
import { toggleExcludeBalanceRelated } from '../../actions/log/logActions.ts';
import { saveLog } from '../../actions/settings/settingsActions.ts';
import { AppModal } from '../../components/common/AppModal.tsx';
import type { DialogProps } from '../../components/Screens.ts';
import { SectionItem } from '../../components/settings/SettingsSection.tsx';
import { useActions } from '../../hooks/useActions.ts';
import { useCopyToClipboard } from '../../hooks/useCopyToClipboard.ts';
import { useSelector } from '../../hooks/useSelector.ts';
import styles from './dialogs.module.css';

export const LogModal = ({ onCancel }: DialogProps<'log'>) => {
  const { excludeBalanceRelated } = useSelector(({ log }) => log);
  const actions = useActions({ getLog, toggleExcludeBalanceRelated, saveLog });
  const copy = useCopyToClipboard();
  // The log is read by a call during render, not by a subscription of its own, so the text is as
  // old as the last render.
  const text = JSON.stringify(actions.getLog(excludeBalanceRelated), null, 2);

  const buttons = (
    <div className={styles.buttons}>
      <Button variant="secondary" onClick={() => copy(text)}>
        <Translation id="TR_COPY_TO_CLIPBOARD" />
      </Button>
      <Button variant="secondary" onClick={() => actions.saveLog(text)}>
        <Translation id="TR_EXPORT_TO_FILE" />
      </Button>
    </div>
  );

  // The setting excludes while the switch includes, hence the negation: excludeBalanceRelated of
  // true shows the switch as off.
  return (
    <AppModal
      cancelable
      onCancel={onCancel}
      heading={<Translation id="TR_LOG" />}
      description={<Translation id="LOG_DESCRIPTION" />}
      bottomBar={buttons}
    >
      {/* biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard scrolls it */}
      <pre className={styles.log} tabIndex={0} data-test="@log/content">
        {text}
      </pre>
      <SectionItem
        title={<Translation id="LOG_INCLUDE_BALANCE_TITLE" />}
        description={<Translation id="LOG_INCLUDE_BALANCE_DESCRIPTION" />}
      >
        {(name) => (
          <Switch {...name} checked={!excludeBalanceRelated} onChange={actions.toggleExcludeBalanceRelated} />
        )}
      </SectionItem>
    </AppModal>
  );
};
