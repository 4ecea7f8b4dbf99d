/*
 * One timer is both the delay and the mark of an unsaved change. Each change restarts it, and
 * saving or discarding sets it back to undefined.
 */
import { useCallback, useEffect, useRef, useState } from 'react';
import { removeDraft, saveDraft } from '../../actions/send/sendFormActions.ts';
import { useActions } from '../../hooks/useActions.ts';
import type { SendForm } from '../../hooks/useFormCompose.ts';
import { listInvalidFields } from '../../utils/send/formErrors.ts';

const PAUSE = 300;

/** Saves a form after each pause and when it is left, as long as its fields are valid. */
export const useDraft = (key: string, { getValues, getErrors }: SendForm, hasDraft: boolean) => {
  const actions = useActions({ saveDraft, removeDraft });
  const [isDirty, setIsDirty] = useState(hasDraft);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);

  const save = useCallback(() => {
    // Without a pending change there is nothing to write, so leaving an untouched form saves
    // nothing.
    if (timer.current === undefined) return;
    clearTimeout(timer.current);
    timer.current = undefined;
    if (!listInvalidFields(getErrors()).length) actions.saveDraft(key, getValues());
  }, [key, actions, getValues, getErrors]);
  // The cleanup is save itself: it runs at unmount, and when the key changes it still writes under
  // the old one.
  useEffect(() => save, [save]);

  const markChanged = useCallback(() => {
    setIsDirty(true);
    clearTimeout(timer.current);
    timer.current = setTimeout(save, PAUSE);
  }, [save]);

  const discard = () => {
    clearTimeout(timer.current);
    // Otherwise the cleanup would take the change as pending and save the draft again.
    timer.current = undefined;
    setIsDirty(false);
    actions.removeDraft(key);
  };

  return { isDirty, markChanged, discard };
};
