import { useEffect, useState } from 'react';
import { addMetadata } from '../../actions/labeling/addMetadata.ts';
import { useActions } from '../../hooks/useActions.ts';
import type { MetadataAddPayload } from '../../state/MetadataState.ts';

const FLASH_TIME = 2000;

interface Save {
  /** The label's `defaultValue`: a row may show another one by the time the answer comes. */
  id: string;
  text: string;
  isDone?: true;
}

/** Saves a label, and tells how far that is. While it runs, `value` is the new text already. */
export const useLabelSave = (payload: MetadataAddPayload) => {
  const actions = useActions({ addMetadata });
  const [last, setLast] = useState<Save>();
  const current = last?.id === payload.defaultValue ? last : undefined;
  if (last && !current) setLast(undefined);

  useEffect(() => {
    if (!last?.isDone) return;
    const timer = setTimeout(() => setLast(undefined), FLASH_TIME);
    return () => clearTimeout(timer);
  }, [last]);

  const save = async (text: string) => {
    const started = { id: payload.defaultValue, text };
    setLast(started);
    const isSaved = await actions.addMetadata({ ...payload, value: text });
    const ended = isSaved ? ({ ...started, isDone: true } as const) : undefined;
    setLast((now) => (now === started ? ended : now));
  };

  const isPending = !!current && !current.isDone;
  return { save, isPending, isSaved: !!current?.isDone, value: isPending ? current.text : payload.value };
};
