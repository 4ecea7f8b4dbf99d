/*
 * Lists the servers that the user added for one coin, each with a remove button, above a form to
 * add another. The list comes straight from the wallet settings, while the text being typed is
 * local state. Adding stores the URL, reconnects the coin and empties the field.
 */
import { Button, Input } from '@orvel/components';
import { type MessageId, Translation, useTranslation } from '@orvel/content';
import { type FormEvent, useState } from 'react';
import { reconnect } from '../../actions/account/backendActions.ts';
import { addTallymoorUrl, removeTallymoorUrl } from '../../actions/wallet/walletSettingsActions.ts';
import { useActions } from '../../hooks/useActions.ts';
import { useSelector } from '../../hooks/useSelector.ts';
import type { NetworkSymbol } from '../../tables/NETWORKS.ts';
import { getServerTexts } from '../../utils/settings/getServerTexts.ts';
import { isValidBackendUrl } from '../../utils/settings/isValidBackendUrl.ts';
import styles from './CustomTallymoorUrls.module.css';

/**
 * An empty field is no error; the add button is disabled for it separately. The format is checked
 * before duplicates, and a duplicate is an exact match, so the same address with a slash at the
 * end counts as new.
 */
const checkUrl = (url: string, known: string[]): MessageId | undefined => {
  if (url && !isValidBackendUrl(url)) return 'TR_CUSTOM_BACKEND_INVALID_URL';
  return known.includes(url) ? 'TR_CUSTOM_BACKEND_BACKEND_ALREADY_ADDED' : undefined;
};

/** The user's own servers of a coin, and a field for one more. */
export const CustomTallymoorUrls = ({ coin }: { coin: NetworkSymbol }) => {
  const { translationString } = useTranslation();
  const actions = useActions({ addTallymoorUrl, removeTallymoorUrl, reconnect });
  // Tor backends of the coin are left out, so they are neither listed nor seen as duplicates.
  const urls = useSelector(({ wallet }) =>
    wallet.settings.tallymoorUrls
      .filter((backend) => backend.coin === coin && !backend.tor)
      .map(({ url }) => url),
  );
  const { title, example } = getServerTexts(coin);
  const [url, setUrl] = useState('');
  // Worked out at each render and not stored, so removing a server also clears the error that it
  // is already added.
  const error = checkUrl(url, urls);

  const add = (event: FormEvent) => {
    // Keeps the browser from submitting the form and reloading the page.
    event.preventDefault();
    // Comes before reconnect, which is given the coin but not the URL.
    actions.addTallymoorUrl({ coin, url });
    // A coin without accounts has no connection, and the user couldn't see whether the server works.
    void actions.reconnect(coin);
    // Doesn't wait for the connection. If the text stayed, it would now be reported as already
    // added.
    setUrl('');
  };

  return (
    <div>
      {urls.map((url) => (
        <div key={url} className={styles.backend}>
          <span className={styles.url}>{url}</span>
          <Button
            variant="tertiary"
            icon="CROSS"
            aria-label={`${translationString('TR_REMOVE')} ${url}`}
            data-test="@settings/advance/remove"
            onClick={() => actions.removeTallymoorUrl({ coin, url })}
          />
        </div>
      ))}
      <form className={styles.form} onSubmit={add}>
        <Input
          name="url"
          variant="medium"
          noTopLabel
          aria-label={translationString(title)}
          placeholder={translationString('SETTINGS_ADV_COIN_URL_INPUT_PLACEHOLDER', {
            url: example,
          })}
          data-test="@settings/advance/url"
          value={url}
          onChange={({ target }) => setUrl(target.value.trim())}
          state={error && 'error'}
          bottomText={error && <Translation id={error} />}
        />
        <Button
          type="submit"
          variant="tertiary"
          icon="PLUS"
          isDisabled={!url || !!error}
          data-test="@settings/advance/add"
        >
          <Translation id="TR_ADD_NEW_TALLYMOOR_BACKEND" />
        </Button>
      </form>
    </div>
  );
};
