import type { ReactNode } from 'react';
import type { MetadataAddPayload } from '../../state/MetadataState.ts';
import styles from './MetadataLabeling.module.css';

export interface MetadataLabelingProps {
  /** Its value is the current label. */
  payload: MetadataAddPayload;
  /** Shown while there is no label. */
  defaultVisibleValue?: ReactNode;
  /** Further entries in the menu of an output's label. */
  dropdownOptions?: { key: string; label: ReactNode; callback(): void }[];
  /** Offers no editor. */
  isDisabled?: boolean;
}

/** The label of a wallet, an account, an output or an address. */
export const MetadataLabeling = ({ payload, defaultVisibleValue }: MetadataLabelingProps) => (
  <span className={styles.label}>{payload.value || defaultVisibleValue}</span>
);
