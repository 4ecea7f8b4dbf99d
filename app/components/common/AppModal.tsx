import { Modal, type ModalProps } from '@orvel/components';
import { createContext, useContext } from 'react';
import { useSelector } from '../../hooks/useSelector.ts';
import { selectIsGuideShown } from '../../utils/guide/selectIsGuideShown.ts';

/** True where a foreground application shows the open dialog within its own frame. */
export const EmbeddedModalContext = createContext(false);

const EMBEDDED: ModalProps = {
  noBackground: true,
  showHeaderBorder: false,
  noPadding: true,
  cancelable: false,
};

export interface AppModalProps extends ModalProps {
  /** Within a foreground application it has no backdrop, no pill and no way to be closed. */
  embeddable?: boolean;
}

/** Every dialog of the application: it leaves room for the guide. */
export const AppModal = ({ embeddable, ...props }: AppModalProps) => {
  const guideOpen = useSelector(selectIsGuideShown);
  const isEmbedded = useContext(EmbeddedModalContext) && embeddable;
  return <Modal {...props} {...(isEmbedded && EMBEDDED)} guideOpen={guideOpen} />;
};
