import { useState } from 'react';
import { Button, Input, P, Textarea } from '../index.ts';
import { Row, Sample, Section } from './Section.tsx';

export const Fields = () => {
  const [value, setValue] = useState('Savings');
  return (
    <Section title="Fields">
      <Row>
        <Sample name="large, with everything in the label row" wide>
          <Input
            label="Amount"
            labelAddon={<P size="tiny">Send all</P>}
            labelRight={<P size="tiny">≈ €120</P>}
            innerAddon={<P size="small">BTC</P>}
            placeholder="0.00"
            monospace
          />
        </Sample>
        {(['success', 'warning', 'error'] as const).map((state) => (
          <Sample key={state} name={state} wide>
            <Input
              label="Address"
              state={state}
              bottomText="What there is to say"
              defaultValue="bc1qw508d6qe"
            />
          </Sample>
        ))}
      </Row>
      <Row>
        <Sample name="medium, with a clear button" wide>
          <Input
            variant="medium"
            label="Name of the account"
            value={value}
            onChange={(event) => setValue(event.target.value)}
            clearButton
            onClear={() => setValue('')}
            noError
          />
        </Sample>
        <Sample name="small, with an addon on the left" wide>
          <Input
            variant="small"
            noTopLabel
            noError
            aria-label="Search"
            placeholder="Search"
            innerAddon={<P size="tiny">#</P>}
            addonAlign="left"
            textIndent={[8, 0]}
          />
        </Sample>
        <Sample name="read-only" wide>
          <Input
            noTopLabel
            noError
            aria-label="Address"
            readOnly
            value="bc1qw508d6qejxtdg4y5r3zarvary0c5xw7kv8f3t4"
          />
        </Sample>
        <Sample name="partly hidden" wide>
          <Input
            noTopLabel
            noError
            isPartiallyHidden
            aria-label="Receive address"
            readOnly
            value="bc1qw508d6qejxtdg4y5r3zarvary0c5xw7kv8f3t4"
          />
        </Sample>
        <Sample name="disabled" wide>
          <Input noTopLabel noError aria-label="Label" isDisabled defaultValue="Not now" />
        </Sample>
      </Row>
      <Row>
        <Sample name="Textarea" wide>
          <Textarea label="Message" rows={3} placeholder="To be signed" noError />
        </Sample>
        <Sample name="error" wide>
          <Textarea label="Message" rows={3} state="error" defaultValue="Ünicode" bottomText="Only ASCII" />
        </Sample>
        <Sample name="disabled" wide>
          <Textarea label="Message" rows={3} isDisabled defaultValue="Not now" noError />
        </Sample>
        <Sample name="with an action" wide>
          <Textarea
            label="Label"
            rows={3}
            noError
            tooltipAction={
              <Button variant="tertiary" icon="CHECK">
                Save
              </Button>
            }
          />
        </Sample>
      </Row>
    </Section>
  );
};
