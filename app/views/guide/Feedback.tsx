/*
 * Shows one form for two kinds of report, a bug with a category or a suggestion with a rating, and
 * sends it. FORMS picks the title, the question, the payload key and the chooser by `type`, and
 * the rest is shared. Choice and text live in local state until submit joins them with the system
 * info. The ref on the text area both keeps the focus during sending and tells afterwards whether
 * the form is still mounted.
 */
import { Button, Select, Textarea } from '@orvel/components';
import { type MessageId, Translation, useTranslation } from '@orvel/content';
import { useId, useRef, useState } from 'react';
import { setView } from '../../actions/guide/guideActions.ts';
import { sendFeedback } from '../../actions/guide/sendFeedback.ts';
import { CharacterCount } from '../../components/common/CharacterCount.tsx';
import { CollapsibleBox } from '../../components/common/CollapsibleBox.tsx';
import { useActions } from '../../hooks/useActions.ts';
import { useAnalytics } from '../../hooks/useAnalytics.ts';
import { useSelector } from '../../hooks/useSelector.ts';
import type { FeedbackType } from '../../state/FeedbackReport.ts';
import { FEEDBACK_CATEGORIES, FEEDBACK_RATINGS, FEEDBACK_TEXT_LIMIT } from '../../tables/FEEDBACK.ts';
import { getInitialFeedbackCategory } from '../../utils/guide/getInitialFeedbackCategory.ts';
import { getSystemInfo } from '../../utils/guide/getSystemInfo.ts';
import styles from './Feedback.module.css';
import { GuideHeader } from './GuideHeader.tsx';
import { Content, ViewWrapper } from './ViewWrapper.tsx';

/**
 * Both choosers take these same props, which lets FORMS swap one for the other. An undefined value
 * means that nothing is chosen yet.
 */
interface ChoiceProps {
  value?: string | number;
  onChange(value?: string | number): void;
}

const CategoryChoice = ({ value, onChange }: ChoiceProps) => {
  const id = useId();
  const { translationString } = useTranslation();
  // Labels are translated on each render and so follow the language, while the key is what gets
  // stored and sent. A value that matches no key selects nothing.
  const options = FEEDBACK_CATEGORIES.map(({ key, label }) => ({
    value: key,
    label: translationString(label),
  }));
  return (
    <div>
      <label className={styles.headline} htmlFor={id}>
        <Translation id="TR_GUIDE_FEEDBACK_CATEGORY_HEADLINE" />
      </label>
      <Select
        id={id}
        noTopLabel
        noError
        isSearchable={false}
        options={options}
        value={options.find((option) => option.value === value) ?? null}
        placeholder={translationString('TR_FEEDBACK_CATEGORY_SELECT_PLACEHOLDER')}
        onChange={(option) => onChange(option?.value)}
      />
    </div>
  );
};

/**
 * The id goes into the report as the rating. It must not be 0 or empty, since the form takes a
 * falsy choice for none and would keep the send button disabled.
 */
const RatingChoice = ({ value, onChange }: ChoiceProps) => (
  <fieldset className={styles.ratings}>
    <legend className={styles.headline}>
      <Translation id="TR_GUIDE_FEEDBACK_RATING_HEADLINE" />
    </legend>
    {FEEDBACK_RATINGS.map(({ id, emoji }) => (
      <button
        key={id}
        type="button"
        className={styles.rating}
        aria-pressed={id === value}
        data-test={`@guide/feedback/suggestion/${id}`}
        onClick={() => onChange(id)}
      >
        {emoji}
      </button>
    ))}
  </fieldset>
);

/**
 * `field` becomes the key of the choice in the payload, and `Choice` has to yield values that fit
 * it. A new kind of report needs an entry here.
 */
const FORMS = {
  BUG: {
    title: 'TR_GUIDE_VIEW_HEADLINE_REPORT_BUG',
    question: 'TR_GUIDE_FEEDBACK_BUG_TEXT_HEADLINE',
    field: 'category',
    Choice: CategoryChoice,
  },
  SUGGESTION: {
    title: 'TR_GUIDE_VIEW_HEADLINE_SUGGEST',
    question: 'TR_GUIDE_FEEDBACK_SUGGESTION_TEXT_HEADLINE',
    field: 'rating',
    Choice: RatingChoice,
  },
} as const;

/**
 * For display only. Nothing ties this list to getSystemInfo, so a fact added to the payload there
 * has to be named here by hand.
 */
const SHARED_FACTS: MessageId[] = [
  'TR_FEEDBACK_ANALYTICS_ITEM_OS',
  'TR_FEEDBACK_ANALYTICS_ITEM_BROWSER',
  'TR_FEEDBACK_ANALYTICS_ITEM_FW',
  'TR_FEEDBACK_ANALYTICS_ITEM_APP',
];

/** The form stays, with its text, until the report has arrived. */
export const Feedback = ({ type }: { type: FeedbackType }) => {
  const { title, question, field, Choice } = FORMS[type];
  const { device, router } = useSelector(({ orvel, router }) => ({ device: orvel.device, router }));
  const actions = useActions({ setView, sendFeedback });
  const { report } = useAnalytics();
  // The starting category is read from the route once, at mounting, and later navigation does not
  // overwrite the user's choice. A suggestion starts without a rating, so one has to be picked
  // before sending.
  const [choice, setChoice] = useState<ChoiceProps['value']>(
    type === 'BUG' ? getInitialFeedbackCategory(router) : undefined,
  );
  // Cut to FEEDBACK_TEXT_LIMIT on each change, so a long paste is shortened instead of refused and
  // the counter cannot pass its maximum.
  const [description, setDescription] = useState('');
  const [isSending, setIsSending] = useState(false);
  const text = useRef<HTMLTextAreaElement>(null);
  const textId = useId();

  const submit = async () => {
    if (!choice) return;
    // Disables the button against a second click and makes the text read-only. A read-only field
    // can still hold the focus, which a disabled one could not.
    setIsSending(true);
    // The button is disabled meanwhile and would lose the focus.
    text.current?.focus();
    // Reported before the sending, so attempts that fail are counted as well. 'BUG' goes out as
    // 'bug'.
    report({ type: 'guide/feedback/submit', payload: { type: type.toLowerCase() } });
    // With type 'BUG' this gives { description, category: choice } plus the system info. The info
    // is spread last, so a key of the same name in it would win.
    const payload = { description, [field]: choice, ...getSystemInfo(device) };
    // On a false result the form is unlocked with choice and text intact, and the user can send
    // again.
    const hasArrived = await actions.sendFeedback({ type, payload });
    setIsSending(false);
    // Unless the user has gone on to something else.
    if (hasArrived && text.current) actions.setView('GUIDE_DEFAULT');
  };

  return (
    <ViewWrapper>
      <GuideHeader
        back={() => actions.setView('FEEDBACK_TYPE_SELECTION')}
        label={<Translation id={title} />}
      />
      <Content>
        <div className={styles.form}>
          <Choice value={choice} onChange={setChoice} />
          <div className={styles.text}>
            <label className={styles.headline} htmlFor={textId}>
              <Translation id={question} />
            </label>
            <Textarea
              id={textId}
              innerRef={text}
              rows={8}
              noTopLabel
              noError
              readOnly={isSending}
              value={description}
              onChange={({ target }) => setDescription(target.value.slice(0, FEEDBACK_TEXT_LIMIT))}
              data-test="@guide/feedback/suggestion-form"
            />
            <CharacterCount current={description.length} max={FEEDBACK_TEXT_LIMIT} />
          </div>
          <Button
            fullWidth
            isDisabled={!description || !choice || isSending}
            isLoading={isSending}
            onClick={submit}
            data-test="@guide/feedback/submit-button"
          >
            <Translation id="TR_GUIDE_FEEDBACK_SEND_REPORT" />
          </Button>
          <CollapsibleBox
            variant="tiny"
            headerJustifyContent="center"
            heading={<Translation id="TR_GUIDE_FEEDBACK_SYSTEM_INFO_NOTICE" />}
          >
            <ul className={styles.facts}>
              {SHARED_FACTS.map((id) => (
                <li key={id}>
                  <Translation id={id} />
                </li>
              ))}
            </ul>
          </CollapsibleBox>
        </div>
      </Content>
    </ViewWrapper>
  );
};
