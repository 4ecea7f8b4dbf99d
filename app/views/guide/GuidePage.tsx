/*
 * Shows the guide's current article in the language of the settings. Node and language go to
 * useGuidePageMarkdown, and its text is rendered by GuideMarkdown.
 */
import { P } from '@orvel/components';
import { Translation } from '@orvel/content';
import { useSelector } from '../../hooks/useSelector.ts';
import { GuideHeader } from './GuideHeader.tsx';
import { GuideMarkdown } from './GuideMarkdown.tsx';
import { useGuidePageMarkdown } from './useGuidePageMarkdown.ts';
import { Content, ViewWrapper } from './ViewWrapper.tsx';

export const GuidePage = () => {
  const node = useSelector(({ guide }) => guide.currentNode);
  const language = useSelector(({ orvel }) => orvel.settings.language);
  // With neither a text nor an error the content stays empty, while the header can already be used
  // to leave.
  const { markdown, hasError } = useGuidePageMarkdown(node, language);
  return (
    // Each text gets a view of its own, which starts at the top and has the focus.
    <ViewWrapper key={markdown}>
      <GuideHeader useBreadcrumb />
      <Content>
        <GuideMarkdown markdown={markdown} />
        {hasError && (
          <P role="alert">
            <Translation id="TR_GENERIC_ERROR_TITLE" />
          </P>
        )}
      </Content>
    </ViewWrapper>
  );
};
