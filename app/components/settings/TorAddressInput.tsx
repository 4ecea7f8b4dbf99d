/*
 * Keeps the text being typed apart from the address last handed back by the actions. On mount the
 * current address is fetched into `stored`. Typing fills `typed`, which is shown while it is
 * defined, and leaving the field sends it and shows whatever the action returns.
 */
import { Input, type InputProps } from '@orvel/components';
import { useEffect, useState } from 'react';
import { getTorAddress, setTorAddress } from '../../actions/settings/settingsActions.ts';
import { useActions } from '../../hooks/useActions.ts';
import { DEFAULT_TOR_ADDRESS } from '../../tables/RENDERER_CONSTANTS.ts';

/** Hands its text over when it is left, and then shows the address that holds. */
export const TorAddressInput = (props: InputProps) => {
  const actions = useActions({ getTorAddress, setTorAddress });
  const [stored, setStored] = useState('');
  // Undefined means there is no pending edit. A cleared field is an edit too, so it stays empty
  // and is sent on blur.
  const [typed, setTyped] = useState<string>();
  useEffect(() => void actions.getTorAddress().then(setStored), [actions]);

  const apply = async () => {
    if (typed === undefined) return;
    setStored(await actions.setTorAddress(typed));
    // Text typed during the await differs from what was sent, so it stays for the next blur.
    setTyped((now) => (now === typed ? undefined : now));
  };

  return (
    <Input
      variant="small"
      noTopLabel
      noError
      placeholder={DEFAULT_TOR_ADDRESS}
      data-test="@settings/general/tor-address"
      {...props}
      value={typed ?? stored}
      onChange={({ target }) => setTyped(target.value)}
      onBlur={() => void apply()}
    />
  );
};
