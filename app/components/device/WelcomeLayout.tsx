/*
 * Lays out a banner, a welcome header and the given content over a background picture.
 */
import { BrenikLogo } from '@orvel/components';
import { Translation } from '@orvel/content';
import type { ReactNode } from 'react';
import { STATIC_PICTURES } from '../../tables/IMAGES.ts';
import { resolveStaticPath } from '../../utils/env/environment.ts';
import { MessageSystemBanner } from '../common/MessageSystemBanner.tsx';
import styles from './WelcomeLayout.module.css';

/**
 * Resolved once at module load and set as an inline style, because the path comes from a function,
 * which a stylesheet can't call. In the heading, the space after each line keeps words apart in
 * the plain text.
 */
const backgroundImage = `url(${resolveStaticPath(STATIC_PICTURES.WELCOME_BACKGROUND)})`;

/** The frame of the screens that come before the wallet. */
export const WelcomeLayout = ({ children }: { children: ReactNode }) => (
  <div className={styles.frame}>
    <MessageSystemBanner />
    <div className={styles.body}>
      <header className={styles.welcome}>
        <BrenikLogo type="horizontal" width={230} />
        <h1 className={styles.heading}>
          <Translation
            id="TR_ONBOARDING_WELCOME_HEADING"
            values={{ p: (line) => <span className={styles.line}>{line} </span> }}
            isNested
          />
        </h1>
      </header>
      <main className={styles.content} style={{ backgroundImage }}>
        {children}
      </main>
    </div>
  </div>
);
