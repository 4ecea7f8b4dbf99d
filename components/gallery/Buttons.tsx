/*
 * Shows the kit's buttons in a gallery section for comparison by eye. Each variant gets a row that
 * goes through the same states, from plain to disabled, and a last row holds samples outside that
 * scheme, such as the full-width button, the pin keys and the loader.
 */
import { Button, ButtonPin, HoverAnimation, Loader, P } from '../index.ts';
import styles from './Buttons.module.css';
import { Row, Sample, Section } from './Section.tsx';

/**
 * `as const` keeps the exact strings, so each fits the button's `variant` prop and the comparison
 * with "tertiary" is checked by the compiler. The order here is the order of the rows.
 */
const variants = ['primary', 'secondary', 'tertiary', 'danger'] as const;

/**
 * Buttons that show only an icon carry an `aria-label`, as they have no text to be named by. The
 * pin keys are named by position, since they show no digits.
 */
export const Buttons = () => (
  <Section title="Buttons">
    {variants.map((variant) => (
      <Row key={variant}>
        <Sample name={variant}>
          <Button variant={variant}>Send</Button>
        </Sample>
        <Sample name="icon">
          <Button variant={variant} icon="SEND">
            Send
          </Button>
        </Sample>
        <Sample name="icon on the right">
          <Button variant={variant} icon="ARROW_RIGHT" alignIcon="right">
            Continue
          </Button>
        </Sample>
        <Sample name="icon only">
          <Button variant={variant} icon="SETTINGS" aria-label="Settings" />
        </Sample>
        <Sample name="loading">
          <Button variant={variant} isLoading>
            Sending
          </Button>
        </Sample>
        <Sample name="icon only">
          <Button variant={variant} icon="SETTINGS" aria-label="Settings" isLoading />
        </Sample>
        <Sample name="disabled">
          <Button variant={variant} icon="SEND" isDisabled>
            Send
          </Button>
        </Sample>
        {variant === 'tertiary' && (
          <Sample name="white">
            <Button variant={variant} isWhite icon="PLUS">
              Add a label
            </Button>
          </Sample>
        )}
      </Row>
    ))}
    <Row>
      <Sample name="full width" wide>
        <Button fullWidth>Continue</Button>
      </Sample>
      <Sample name="ButtonPin: the keys show no digits">
        <div className={styles.pins}>
          {[7, 8, 9].map((digit) => (
            <ButtonPin key={digit} aria-label={`Position ${digit}`} />
          ))}
        </div>
      </Sample>
      <Sample name="HoverAnimation">
        <HoverAnimation>
          <P>Balance</P>
        </HoverAnimation>
      </Sample>
      <Sample name="Loader">
        <Loader size={48} />
      </Sample>
    </Row>
  </Section>
);
