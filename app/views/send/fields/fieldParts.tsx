/*
 * Small pieces that the fields of the send form share: a label that explains itself in a tooltip,
 * and the cross that takes a field away. The label passes its article through `guideLink`, so
 * without an article its tooltip has no link to the guide.
 */
import { Icon, Tooltip } from '@orvel/components';
import { type MessageId, Translation, useTranslation } from '@orvel/content';
import { OpenGuideFromTooltip } from '../../../components/guide/OpenGuideFromTooltip.tsx';
import styles from './Outputs.module.css';

/** For a tooltip: the guide's article on sending with this name. */
export const guideLink = (article?: string) =>
  article ? { node: <OpenGuideFromTooltip id={`/orvel-basics/send/${article}.md`} /> } : undefined;

interface LabelProps {
  label: MessageId;
  tooltip: MessageId;
  article?: string;
}

export const ExplainedLabel = ({ label, tooltip, article }: LabelProps) => (
  <Tooltip
    dashed
    className={styles.explained}
    content={<Translation id={tooltip} />}
    openGuide={guideLink(article)}
  >
    <Translation id={label} />
  </Tooltip>
);

/**
 * The caller's props are spread first, so the icon, size and spoken name below win over them.
 */
export const RemoveButton = (props: { onClick(): void; 'data-test'?: string }) => {
  const { translationString } = useTranslation();
  return (
    <Icon
      {...props}
      icon="CROSS"
      size={20}
      className={styles.remove}
      aria-label={translationString('SEND_FIELD_REMOVE')}
    />
  );
};
