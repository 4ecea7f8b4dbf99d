/*
 * Renders two gallery sections, one of text inputs and text areas, the other of selects,
 * checkboxes, radio buttons and switches, with each variant in a captioned sample. The option
 * lists are built once at module level and shared by several samples. Samples with a defaultValue
 * keep their own value, while the account name, the checkboxes, the radio buttons and the enabled
 * switches follow React state. That state stays inside its section, so typing in one does not
 * re-render the other.
 */
import { useState } from 'react';
import { Checkbox, Input, Link, P, RadioButton, Select, SelectBar, Switch, Textarea } from '../index.ts';
import { Row, Sample, Section } from './Section.tsx';

/**
 * Each value is the first two characters of the label in lower case: 'English' gives 'en',
 * 'Magyar' gives 'ma' and '中文' stays whole. They are not language codes, only keys that differ
 * among these labels. A label such as 'Esperanto' would give 'es' and collide with 'Español'.
 */
const languages = ['English', 'Español', 'Čeština', '中文', 'Français', 'Magyar', 'Nederlands'].map(
  (label) => ({
    label,
    value: label.slice(0, 2).toLowerCase(),
  }),
);

/**
 * Options sit one level deeper here than in a flat list, which is why the clean select reads its
 * default as currencies[0]?.options[0], the EUR entry.
 */
const currencies = [
  { label: 'Popular', options: ['EUR', 'USD', 'CZK'].map((label) => ({ label, value: label })) },
  { label: 'Others', options: ['AUD', 'CHF', 'GBP', 'JPY'].map((label) => ({ label, value: label })) },
];

/**
 * Label and value are the same word, so selectedOption="normal" names both the option's value and
 * the text it shows.
 */
const fees = ['low', 'normal', 'high', 'custom'].map((value) => ({ label: value, value }));

/**
 * Five controls hang on one boolean, two of them inverted. With isOn true, the first checkbox and
 * the plain and small switches are on while both "off" samples are off; a click on one of the five
 * turns them all over.
 */
const Choices = () => {
  const [isOn, setIsOn] = useState(true);
  // Each radio button compares this with its own name, so one at a time is checked. The initial
  // value has to be one of the two mapped names, or neither would start checked.
  const [choice, setChoice] = useState('standard');
  // Takes no argument and negates the value of the current render. The inverted switch relies on
  // that: it shows !isOn, so storing its reported value with setIsOn would put the opposite into
  // isOn. The upright switches can pass setIsOn directly.
  const flip = () => setIsOn(!isOn);
  // The gallery test takes the first combobox named Currency, which is the searchable one as long
  // as it stays ahead of the clean one inside the amount field.
  return (
    <Section title="Choices">
      <Row>
        <Sample name="Select, by typing its first letters" wide>
          <Select label="Language" options={languages} defaultValue={languages[0]} useKeyPressScroll />
        </Sample>
        <Sample name="searchable, in groups" wide>
          <Select
            label="Currency"
            options={currencies}
            placeholder="Search"
            isSearchable
            isClearable
            noOptionsMessage={(typed) => `Nothing is called ${typed}`}
          />
        </Sample>
        <Sample name="error" wide>
          <Select label="Country" options={languages} state="error" noError={false} bottomText="Choose one" />
        </Sample>
        <Sample name="small" wide>
          <Select variant="small" aria-label="Language" options={languages} defaultValue={languages[1]} />
        </Sample>
        <Sample name="disabled" wide>
          <Select aria-label="Language" options={languages} defaultValue={languages[2]} isDisabled />
        </Sample>
        <Sample name="clean, in a field" wide>
          <Input
            noTopLabel
            noError
            aria-label="Amount"
            defaultValue="120.50"
            innerAddon={
              <Select
                isClean
                aria-label="Currency"
                options={currencies}
                defaultValue={currencies[0]?.options[0]}
                minWidth="50px"
              />
            }
          />
        </Sample>
      </Row>
      <Row>
        <Sample name="SelectBar" wide>
          <SelectBar label="Fee" options={fees} selectedOption="normal" />
        </Sample>
        <Sample name="disabled" wide>
          <SelectBar aria-label="Fee" options={fees} selectedOption="low" isDisabled />
        </Sample>
      </Row>
      <Row>
        <Sample name="Checkbox">
          <Checkbox isChecked={isOn} onClick={flip}>
            I wrote the words down
          </Checkbox>
        </Sample>
        <Sample name="off">
          <Checkbox isChecked={!isOn} onClick={flip}>
            I wrote the words down
          </Checkbox>
        </Sample>
        {['standard', 'hidden'].map((name) => (
          <Sample key={name} name="RadioButton">
            <RadioButton isChecked={choice === name} onClick={() => setChoice(name)}>
              The {name} wallet
            </RadioButton>
          </Sample>
        ))}
        <Sample name="Switch">
          <Switch aria-label="Notifications" checked={isOn} onChange={setIsOn} />
        </Sample>
        <Sample name="off">
          <Switch aria-label="Notifications" checked={!isOn} onChange={flip} />
        </Sample>
        <Sample name="small">
          <Switch aria-label="Notifications" isSmall checked={isOn} onChange={setIsOn} />
        </Sample>
        <Sample name="disabled">
          <Switch aria-label="Notifications" isDisabled checked />
        </Sample>
      </Row>
    </Section>
  );
};

/**
 * The success, warning and error samples are mapped from a const tuple. Its literal types let one
 * entry serve as the state prop, the key and the caption, where a plain array would widen them to
 * string.
 */
const TextFields = () => {
  // Backs only the medium input. Its onClear has to store '' itself, because a controlled input
  // shows what value says and would otherwise keep 'Savings'.
  const [value, setValue] = useState('Savings');
  // Inputs with noTopLabel carry an aria-label instead, which keeps them named for the
  // accessibility check in the gallery test. The read-only ones pass value without onChange, which
  // React accepts on a readOnly input.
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
              <Link variant="nostyle" size="tiny" onClick={() => {}}>
                Save
              </Link>
            }
          />
        </Sample>
      </Row>
    </Section>
  );
};

export const Fields = () => (
  <>
    <TextFields />
    <Choices />
  </>
);
