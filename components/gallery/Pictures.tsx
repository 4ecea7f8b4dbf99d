/*
 * Draws the pictures of the kit, each captioned with the name that selects it. Icons, coins and
 * logos are listed from the keys of their tables, so a new entry appears here without a change;
 * devices and flags are written out by hand.
 */
import { BrenikLogo, CoinLogo, DeviceImage, Flag, Icon } from '../index.ts';
import { COINS, type CoinSymbol } from '../pictures/COINS.ts';
import { ICONS, type IconName } from '../pictures/ICONS.ts';
import { LOGOS, type LogoName } from '../pictures/LOGOS.ts';
import styles from './Pictures.module.css';
import { Row, Sample, Section } from './Section.tsx';

/**
 * Object.keys returns plain strings, hence the casts back to the key types. The flag samples mix
 * upper and lower case and end with 'unknown', which is no country code, so the page shows what
 * Flag makes of each form.
 */
export const Pictures = () => (
  <>
    <Section title="Icons">
      <div className={styles.icons}>
        {(Object.keys(ICONS) as IconName[]).map((icon) => (
          <div key={icon} className={styles.icon}>
            <Icon icon={icon} color="var(--TYPE_DARK_GREY)" />
            <span>{icon}</span>
          </div>
        ))}
      </div>
    </Section>
    <Section title="Pictures">
      <Row>
        {(Object.keys(COINS) as CoinSymbol[]).map((symbol) => (
          <Sample key={symbol} name={symbol}>
            <CoinLogo symbol={symbol} />
          </Sample>
        ))}
      </Row>
      <Row>
        {(Object.keys(LOGOS) as LogoName[]).map((type) => (
          <Sample key={type} name={type}>
            <BrenikLogo type={type} height={40} />
          </Sample>
        ))}
      </Row>
      <Row>
        <Sample name="K1">
          <DeviceImage brenikModel={1} height={160} />
        </Sample>
        <Sample name="K2">
          <DeviceImage brenikModel={2} height={160} hires />
        </Sample>
        <Sample name="K1, K2 in small">
          <Row>
            <DeviceImage brenikModel={1} height={34} />
            <DeviceImage brenikModel={2} height={34} />
          </Row>
        </Sample>
        {['CZ', 'es', 'gb', 'cn', 'unknown'].map((country) => (
          <Sample key={country} name={country}>
            <Flag country={country} />
          </Sample>
        ))}
      </Row>
    </Section>
  </>
);
