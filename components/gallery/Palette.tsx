/*
 * Lists each entry of the current theme with a swatch. The swatch is painted from the CSS variable
 * of that name, while the text shows the theme's value.
 */
import { useTheme } from '../index.ts';
import styles from './Palette.module.css';
import { Section } from './Section.tsx';

export const Palette = () => (
  <Section title="Palette">
    <div className={styles.palette}>
      {Object.entries(useTheme()).map(([key, value]) => (
        <div key={key} className={styles.color}>
          <span className={styles.swatch} style={{ background: `var(--${key})` }} />
          <span>
            {key}
            <br />
            {value}
          </span>
        </div>
      ))}
    </div>
  </Section>
);
