/*
 * Shows the text components and the containers that hold text, in two static sections without
 * state. The same sentences are repeated across sizes and variants so that only the styling
 * differs from sample to sample. Handlers are empty, since the samples are there to be looked at.
 */
import { Box, Card, Fade, H1, H2, H3, Link, P, SecurityCard, Truncate, Warning } from '../index.ts';
import { Row, Sample, Section } from './Section.tsx';
import styles from './Texts.module.css';

/**
 * Opens with an unbroken word of 42 characters and goes on with ordinary words, so truncation
 * meets both kinds of text. The two-line sample joins it to itself with a space to have enough to
 * cut.
 */
const long =
  'bc1qw508d6qejxtdg4y5r3zarvary0c5xw7kv8f3t4 holds what you received last week, and this text is longer than its line.';

/**
 * The box states start with undefined, which cannot name anything: the key falls back to 'none'
 * and the caption to 'Box: no state', while Box itself still gets undefined. The third security
 * card leaves out cta and passes an empty description, so it shows the card with a heading alone.
 * Section turns the titles into the anchors 'texts' and 'containers-and-notices', so renaming a
 * title also changes its address.
 */
export const Texts = () => (
  <>
    <Section title="Texts">
      <Row>
        <Sample name="H1, H2, H3" wide>
          <H1>Your money, your keys</H1>
          <H2>Your money, your keys</H2>
          <H3>Your money, your keys</H3>
        </Sample>
        <Sample name="P: normal, bold, small, tiny" wide>
          <P>Check the address on your device.</P>
          <P weight="bold">Check the address on your device.</P>
          <P size="small">Check the address on your device.</P>
          <P size="tiny">Check the address on your device.</P>
        </Sample>
      </Row>
      <Row>
        <Sample name="Link">
          <Link href="https://example.org">Learn more</Link>
        </Sample>
        <Sample name="underline">
          <Link href="https://example.org" variant="underline">
            Learn more
          </Link>
        </Sample>
        <Sample name="nostyle">
          <Link href="https://example.org" variant="nostyle">
            Learn more
          </Link>
        </Sample>
        <Sample name="small with an icon">
          <Link href="https://example.org" size="small" icon="EXTERNAL_LINK">
            Learn more
          </Link>
        </Sample>
        <Sample name="without an address">
          <Link onClick={() => {}}>Open the guide</Link>
        </Sample>
        <Sample name="Truncate" wide>
          <Truncate>{long}</Truncate>
        </Sample>
        <Sample name="Truncate to two lines" wide>
          <Truncate lines={2}>
            {long} {long}
          </Truncate>
        </Sample>
        <Sample name="Fade">
          <Fade>
            <P>Seen while in view</P>
          </Fade>
        </Sample>
      </Row>
    </Section>
    <Section title="Containers and notices">
      <Row>
        {([undefined, 'success', 'warning', 'error'] as const).map((state) => (
          <Sample key={state ?? 'none'} name={`Box: ${state ?? 'no state'}`} wide>
            <Box state={state}>
              <P size="small">The seed was checked.</P>
            </Box>
          </Sample>
        ))}
        <Sample name="Warning" wide>
          <Warning>
            <P size="small">Never type your recovery seed into a computer.</P>
          </Warning>
        </Sample>
      </Row>
      <div className={styles.panel}>
        <SecurityCard
          variant="primary"
          icon="BACKUP"
          heading="Back up your wallet"
          description="Write the words down and keep them safe."
          cta={{ label: 'Create a backup', action: () => {}, dataTest: 'backup' }}
        />
        <SecurityCard
          variant="secondary"
          icon="PIN"
          heading="The PIN is set"
          description="Nobody else can unlock your device."
          cta={{ label: 'Change the PIN', action: () => {}, dataTest: 'pin' }}
        />
        <SecurityCard variant="secondary" icon="DISCREET" heading="Discreet mode was tried" description="" />
        <Card>
          <P>Card</P>
        </Card>
        <Card largePadding noVerticalPadding>
          <P>Card with large padding at its sides</P>
        </Card>
      </div>
    </Section>
  </>
);
