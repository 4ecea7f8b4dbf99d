export { type ConnectAnimation, connectAnimationMap } from './animations/connectAnimationMap.ts';
export { guideArticleMap } from './guide/guideArticleMap.ts';
export { default as guideIndex } from './guide/index.json' with { type: 'json' };
export { getAutodetectedLanguage } from './languages/getAutodetectedLanguage.ts';
export { getEffectiveLocale } from './languages/getEffectiveLocale.ts';
export { isCompleteLocale } from './languages/isCompleteLocale.ts';
export { isKnownLocale } from './languages/isKnownLocale.ts';
export { isTranslationMode, TRANSLATION_MODE_KEY } from './languages/isTranslationMode.ts';
export {
  DEFAULT_LOCALE,
  LANGUAGE_TABLE,
  type Language,
  type Locale,
  TRANSLATION_MODE_LOCALE,
} from './languages/LANGUAGE_TABLE.ts';
export { type LoadedLocale, loadLocale } from './languages/loadLocale.ts';
export { translationChunkMap } from './languages/translationChunkMap.ts';
export type { MessageCatalogue, MessageId } from './messages/english.ts';
export { type MessageDescriptor, messageDescriptors } from './messages/messageDescriptors.ts';
export { FormattedDate } from './text/FormattedDate.tsx';
export { FormattedDateWithBullet } from './text/FormattedDateWithBullet.tsx';
export { FormattedNumber } from './text/FormattedNumber.tsx';
export { IntlProvider } from './text/IntlProvider.tsx';
export { type NestedMessage, Translation, type TranslationValues } from './text/Translation.tsx';
export { useDateLocale } from './text/useDateLocale.ts';
export { useTranslation } from './text/useTranslation.ts';
