import type { ReactNode } from 'react';
import { H2 } from '../index.ts';
import styles from './Section.module.css';

/** A part of the gallery with its place in the page's address. */
export const Section = ({ title, children }: { title: string; children: ReactNode }) => (
  <section id={title.toLowerCase().replaceAll(' ', '-')} className={styles.section}>
    <H2>{title}</H2>
    {children}
  </section>
);

/** One variant or state with its name below. */
export const Sample = ({ name, wide, children }: { name: string; wide?: boolean; children: ReactNode }) => (
  <figure className={wide ? styles.wide : styles.sample}>
    <div className={styles.stage}>{children}</div>
    <figcaption>{name}</figcaption>
  </figure>
);

export const Row = ({ children }: { children: ReactNode }) => <div className={styles.row}>{children}</div>;
