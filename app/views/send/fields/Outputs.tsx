import { cx } from '@orvel/components';
import { memo, useEffect, useState } from 'react';
import type { SendOutput } from '../../../state/wallet/SendState.ts';
import { Address } from './Address.tsx';
import { Amount } from './Amount.tsx';
import { OpReturn } from './DataFields.tsx';
import styles from './Outputs.module.css';

interface OutputProps {
  outputId: number;
  type: SendOutput['type'];
  isAlone: boolean;
  isAdded: boolean;
}

const Output = memo(({ outputId, type, isAlone, isAdded }: OutputProps) => (
  <div
    className={cx(styles.output, isAdded && styles.added)}
    onAnimationEnd={({ target, currentTarget }) => {
      if (target === currentTarget) currentTarget.scrollIntoView({ behavior: 'smooth', block: 'nearest' });
    }}
  >
    <div className={styles.inner}>
      {type === 'opreturn' ? (
        <OpReturn outputId={outputId} />
      ) : (
        <>
          <Address outputId={outputId} isAlone={isAlone} />
          <Amount outputId={outputId} />
        </>
      )}
    </div>
  </div>
));

/** So many rows are added at a time: hundreds at once would hold the page for seconds. */
const SLICE = 5;

export const Outputs = memo(({ outputs }: { outputs: (SendOutput & { id: string })[] }) => {
  // Only an output that joins the others slides in: those of a draft or a file are just there.
  const [known, setKnown] = useState<{ outputs: typeof outputs; addedId?: string }>({ outputs });
  if (known.outputs !== outputs) {
    const isAppended = outputs.length === known.outputs.length + 1 && outputs[0]?.id === known.outputs[0]?.id;
    setKnown({ outputs, addedId: isAppended ? outputs.at(-1)?.id : undefined });
  }

  // The limit lies beyond the last row, so that a new one shows at once.
  const [limit, setLimit] = useState(SLICE);
  useEffect(() => {
    if (limit > outputs.length) return;
    const timer = setTimeout(setLimit, 0, limit + SLICE);
    return () => clearTimeout(timer);
  }, [limit, outputs.length]);

  return outputs
    .slice(0, limit)
    .map(({ id, type }, index) => (
      <Output
        key={id}
        outputId={index}
        type={type}
        isAlone={outputs.length === 1}
        isAdded={id === known.addedId}
      />
    ));
});
