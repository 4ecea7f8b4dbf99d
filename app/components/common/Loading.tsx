/*
 * Shows the spinner in an `AppModal` with a translated label, as the picture itself has no `alt`.
 * Caller's props are spread last and so replace the defaults, the spinner's size included.
 */
import { useTranslation } from '@orvel/content';
import { AppModal, type AppModalProps } from './AppModal.tsx';
import { Image, type ImageProps } from './Image.tsx';

/** A dialog that holds nothing but a spinner. */
export const Loading = ({ imageProps, ...rest }: AppModalProps & { imageProps?: Partial<ImageProps> }) => {
  const { translationString } = useTranslation();
  return (
    <AppModal
      useFixedWidth={false}
      centerContent
      aria-label={translationString('TR_LOADING')}
      data-test="@orvel/loading"
      {...rest}
    >
      <Image image="SPINNER" width={80} height={80} {...imageProps} />
    </AppModal>
  );
};
