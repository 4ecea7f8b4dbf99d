/*
 * Credits the trading partner with a logo and a terms link, and opens a small popup with more
 * about it. One boolean holds whether the popup is shown; the button sets it, and the popup's
 * cross or a click elsewhere unsets it.
 */
import { Card, Icon, Link, useOnClickOutside } from '@orvel/components';
import { Translation, useTranslation } from '@orvel/content';
import { useRef, useState } from 'react';
import { Image } from '../../../components/common/Image.tsx';
import { LinkButton } from '../../../components/common/LinkButton.tsx';
import { SWAPRY_DOMAIN } from '../../../tables/TRADE_FLOWS.ts';
import { URLS } from '../../../tables/URLS.ts';
import shared from '../trade.module.css';
import styles from './CoinmarketFooter.module.css';

/**
 * Built from the bare domain, which the popup also shows as the text of its link, so both change
 * together.
 */
const SITE = `https://${SWAPRY_DOMAIN}`;

const Logo = () => (
  <Link href={SITE} variant="nostyle" className={styles.logo}>
    <Image image="SWAPRY_LOGO" alt="Swapry" width={70} />
  </Link>
);

export const CoinmarketFooter = () => {
  const [isOpen, setIsOpen] = useState(false);
  const popup = useRef<HTMLDivElement>(null);
  // The button only opens: a second click on it leaves the popup as it is.
  const toggle = useRef<HTMLButtonElement>(null);
  const { translationString } = useTranslation();
  const close = () => setIsOpen(false);
  // Both elements count as inside. Without the popup's ref, a click on its text would close it;
  // without the button's, the click that opens would also count as one outside. The popup's ref is
  // null while it is closed.
  useOnClickOutside([popup, toggle], close);

  return (
    <footer className={styles.footer}>
      <div className={shared.row}>
        <Translation id="TR_BUY_PROVIDED_BY_SWAPRY" />
        <Logo />
      </div>
      <div className={styles.links}>
        <Link href={URLS.TOS_SWAPRY_URL} variant="nostyle">
          <Translation id="TR_TERMS_OF_USE_SWAPRY" />
        </Link>
        <button ref={toggle} type="button" aria-expanded={isOpen} onClick={() => setIsOpen(true)}>
          <Translation id="TR_BUY_LEARN_MORE" />
        </button>
      </div>
      {isOpen && (
        <Card ref={popup} className={styles.popup}>
          <div className={shared.row}>
            <Logo />
            <LinkButton variant="tertiary" href={SITE} className={styles.site}>
              {SWAPRY_DOMAIN}
            </LinkButton>
            <Icon icon="CROSS" size={16} aria-label={translationString('TR_CLOSE')} onClick={close} />
          </div>
          <Translation id="TR_BUY_FOOTER_TEXT_1" />
          <Translation id="TR_BUY_FOOTER_TEXT_2" />
        </Card>
      )}
    </footer>
  );
};
