import { Monospace } from '../common/Monospace.tsx';
import styles from './PartialAddress.module.css';

const SHOWN_LETTERS = 20;

/** Enough of an address to tell it from others, and too little to be paid: all of it comes with the device. */
export const PartialAddress = ({ address }: { address: string }) => (
  <span className={styles.faded}>
    <Monospace>{address.slice(0, SHOWN_LETTERS)}</Monospace>
  </span>
);
