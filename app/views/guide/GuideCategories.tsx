import type { ReactNode } from 'react';
import type { GuideIndexNode } from '../../state/GuideState.ts';
import styles from './GuideCategories.module.css';
import { GuideNode } from './GuideNode.tsx';

/** What a category holds, under a heading. */
export const GuideCategories = ({ node, label }: { node: GuideIndexNode; label: ReactNode }) =>
  node.type === 'category' &&
  node.children.length > 0 && (
    <section className={styles.section}>
      <h3 className={styles.heading}>{label}</h3>
      <div className={styles.nodes}>
        {node.children.map((child) => (
          <GuideNode key={child.id} node={child} />
        ))}
      </div>
    </section>
  );
