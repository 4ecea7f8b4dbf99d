/*
 * Lets the user choose between reporting a bug and making a suggestion, with the app and firmware
 * versions below. A choice's `view` goes to setView, after which GuidePanel shows the matching
 * form, while its `type` serves the analytics and the test id. The versions are read from the
 * store and change with it while the view is open.
 */
import { Icon } from '@orvel/components';
import { Translation } from '@orvel/content';
import { setView } from '../../actions/guide/guideActions.ts';
import { useActions } from '../../hooks/useActions.ts';
import { useAnalytics } from '../../hooks/useAnalytics.ts';
import { useSelector } from '../../hooks/useSelector.ts';
import { STATIC_PICTURES } from '../../tables/IMAGES.ts';
import { APP_VERSION } from '../../tables/RENDERER_CONSTANTS.ts';
import { getFirmwareVersion } from '../../utils/device/deviceTraits.ts';
import { resolveStaticPath } from '../../utils/env/environment.ts';
import styles from './FeedbackTypeSelection.module.css';
import { GuideHeader } from './GuideHeader.tsx';
import { Content, ViewWrapper } from './ViewWrapper.tsx';

/**
 * `as const` keeps each view and message id a literal type, so setView and Translation can check
 * them.
 */
const CHOICES = [
  {
    type: 'bug',
    view: 'FEEDBACK_BUG',
    picture: STATIC_PICTURES.GUIDE_BUG,
    headline: 'TR_BUG',
    line: 'TR_GUIDE_BUG_LABEL',
  },
  {
    type: 'suggestion',
    view: 'FEEDBACK_SUGGESTION',
    picture: STATIC_PICTURES.GUIDE_SUGGESTION,
    headline: 'TR_SUGGESTION',
    line: 'TR_GUIDE_SUGGESTION_LABEL',
  },
] as const;

/**
 * Stands in place of a version number, for the app and for the firmware alike.
 */
const UpToDate = () => (
  <>
    <Icon icon="CHECK" size={14} color="var(--TEXT_GREEN)" />
    <Translation id="TR_UP_TO_DATE" />
  </>
);

/** An update may have mended the bug already. */
const Versions = () => {
  const device = useSelector(({ orvel }) => orvel.device);
  // A running check counts as current too, so the check mark shows while the state is 'checking'.
  // In any state but these two the version number is shown instead.
  const isAppCurrent = useSelector(({ desktopUpdate }) =>
    ['checking', 'not-available'].includes(desktopUpdate.state),
  );
  // The version is read only from a device that has features; without them the text says that none
  // is connected. Firmware marked 'valid' overrides both below and shows the check mark.
  const firmware = device?.features ? (
    getFirmwareVersion(device)
  ) : (
    <Translation id="TR_DEVICE_NOT_CONNECTED" />
  );
  return (
    <div className={styles.versions}>
      <span>
        <Translation id="TR_APP" />
        :&nbsp;{isAppCurrent ? <UpToDate /> : APP_VERSION}
      </span>
      <span>
        <Translation id="TR_FIRMWARE" />
        :&nbsp;{device?.firmware === 'valid' ? <UpToDate /> : firmware}
      </span>
    </div>
  );
};

export const FeedbackTypeSelection = () => {
  const actions = useActions({ setView });
  const { report } = useAnalytics();
  return (
    <ViewWrapper>
      <GuideHeader
        back={() => actions.setView('GUIDE_DEFAULT')}
        label={<Translation id="TR_GUIDE_VIEW_HEADLINE_HELP_US_IMPROVE" />}
      />
      <Content>
        {CHOICES.map(({ type, view, picture, headline, line }) => (
          <button
            key={type}
            type="button"
            className={styles.choice}
            data-test={`@guide/feedback/${type}`}
            onClick={() => {
              actions.setView(view);
              report({ type: 'guide/feedback/navigation', payload: { type } });
            }}
          >
            <img src={resolveStaticPath(picture)} width={48} height={48} alt="" />
            <span>
              <span className={styles.headline}>
                <Translation id={headline} />
              </span>
              <span className={styles.line}>
                <Translation id={line} />
              </span>
            </span>
          </button>
        ))}
        <Versions />
      </Content>
    </ViewWrapper>
  );
};
