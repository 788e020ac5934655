/*
 * Shows form controls in their usual states. Switches, checkboxes and radios mostly get a default
 * value and then look after themselves, whereas the message and name fields are controlled by
 * small wrappers that hold the text. The wrappers exist so that typing works in the samples and,
 * for the message, so that a second component can follow the text.
 */
import { useState } from 'react'
import { Checkbox } from '@/ui/fields/checkbox'
import { Field } from '@/ui/fields/field'
import { GrowingTextarea } from '@/ui/fields/growing-textarea'
import { Input } from '@/ui/fields/input'
import { Radio, RadioGroup } from '@/ui/fields/radio'
import { Switch } from '@/ui/fields/switch'
import { TextMessageLengthCounter } from '@/ui/fields/text-message-length'
import { VantriInput } from '@/ui/fields/vantri-input'
import type { SamplesByComponent } from '../samples'

/**
 * One state feeds both the textarea and the length counter, so the counter is right from the first
 * render, with the 12 characters of "Good morning".
 */
function MessageField() {
  const [text, setText] = useState('Good morning')
  return (
    <div style={{ width: '20rem' }}>
      <GrowingTextarea
        aria-label="Message"
        maxRows={3}
        value={text}
        onChange={event => setText(event.target.value)}
      />
      <TextMessageLengthCounter text={text} />
    </div>
  )
}

/**
 * The type leaves out value and onChange because the wrapper owns them.
 */
function NameField(properties: Omit<Parameters<typeof Input>[0], 'value' | 'onChange'>) {
  const [name, setName] = useState('Sita Rai')
  // Order matters: the label comes before the spread and can be replaced, while value and onChange
  // come after it, so nothing passed in can cut the input off from its state.
  return <Input label="Name" {...properties} value={name} onChange={setName} />
}

/**
 * The sizes are marked as const, or they would widen to string and no longer fit the size prop.
 * The partly checked box uses checked, not defaultChecked, so it is held at "indeterminate" and a
 * click does not change it. In the Field samples required, invalid and disabled are set on the
 * root alone; the input inside is given none of them and has to learn its state from the root.
 * Each radio group starts at "in", which must match the value of one of its radios.
 */
export const samples: SamplesByComponent = {
  Switch: {
    ...Object.fromEntries(
      (['xs', 'sm', 'md', 'lg'] as const).map(size => [
        size,
        <Switch key={size} size={size} defaultChecked>
          Ring
        </Switch>,
      ]),
    ),
    off: <Switch>Ring</Switch>,
    'of the brand': (
      <Switch colorPalette="brand" defaultChecked>
        Ring
      </Switch>
    ),
    disabled: <Switch disabled>Ring</Switch>,
    'disabled and on': (
      <Switch disabled defaultChecked>
        Ring
      </Switch>
    ),
  },
  Checkbox: {
    off: <Checkbox>Monday</Checkbox>,
    on: <Checkbox defaultChecked>Monday</Checkbox>,
    partly: <Checkbox checked="indeterminate">Weekdays</Checkbox>,
    disabled: (
      <Checkbox disabled defaultChecked>
        Monday
      </Checkbox>
    ),
  },
  Radio: {
    'one of two': (
      <RadioGroup aria-label="Direction" defaultValue="in">
        <Radio value="in">Inbound</Radio>
        <Radio value="out">Outbound</Radio>
      </RadioGroup>
    ),
    disabled: (
      <RadioGroup aria-label="Direction" defaultValue="in" disabled>
        <Radio value="in">Inbound</Radio>
        <Radio value="out">Outbound</Radio>
      </RadioGroup>
    ),
  },
  Field: {
    required: (
      <Field.Root required>
        <Field.Label>Name</Field.Label>
        <VantriInput />
        <Field.HelperText>As callers see it.</Field.HelperText>
      </Field.Root>
    ),
    invalid: (
      <Field.Root invalid>
        <Field.Label>Extension</Field.Label>
        <VantriInput defaultValue="1" />
        <Field.ErrorText>Three digits at least.</Field.ErrorText>
      </Field.Root>
    ),
    disabled: (
      <Field.Root disabled>
        <Field.Label>Extension</Field.Label>
        <VantriInput defaultValue="101" />
      </Field.Root>
    ),
  },
  GrowingTextarea: { 'up to three rows': <MessageField /> },
  Input: {
    'beside its label': <NameField />,
    'below it': <NameField direction="vertical" />,
    'after a prefix': <NameField prefix="Dr." />,
    'in error': <NameField error />,
    'without a border': <NameField noBorder hideLabel />,
    empty: <Input aria-label="Name" />,
  },
}
