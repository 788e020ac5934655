/*
 * Tests the switch, checkbox and radio group through roles, label texts and real key and pointer
 * sequences, so that the link between label, hidden input and callback is covered too. Each test
 * renders its own controls and checks what the callbacks receive.
 */
import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { createRef } from 'react'
import { expect, it, vi } from 'vitest'
import { Checkbox } from './checkbox'
import { Radio, RadioGroup } from './radio'
import { Switch } from './switch'

it('switches by keyboard and by its label, and gives its input to the caller', async () => {
  const onCheckedChange = vi.fn()
  const ref = createRef<HTMLInputElement>()
  render(
    <Switch ref={ref} onCheckedChange={onCheckedChange}>
      Sound
    </Switch>,
  )
  // The focus must land on the input that the caller's ref holds, not on the label around it.
  await userEvent.tab()
  expect(document.activeElement).toBe(ref.current)
  await userEvent.keyboard(' ')
  expect(screen.getByRole('switch', { name: 'Sound', checked: true })).toBe(ref.current)
  await userEvent.click(screen.getByText('Sound'))
  // Space turns it on and the click on the label turns it off. Exactly two calls also show that a
  // label click isn't reported twice.
  expect(onCheckedChange.mock.calls).toEqual([[true], [false]])
})

it('stays as it is told when the caller refuses a change, and asks again the next time', async () => {
  const onCheckedChange = vi.fn()
  render(
    <>
      <Switch checked={false} onCheckedChange={onCheckedChange} />
      <Checkbox checked="indeterminate" onCheckedChange={onCheckedChange} />
    </>,
  )
  const [control, box] = [
    screen.getByRole<HTMLInputElement>('switch'),
    screen.getByRole<HTMLInputElement>('checkbox'),
  ]
  // The props never change, so both clicks on a control must ask for `true`. Had it kept the first
  // change itself, the second click would ask for `false`.
  for (const input of [control, control, box, box]) await userEvent.click(input)
  expect(onCheckedChange.mock.calls).toEqual([[true], [true], [true], [true]])
  expect([control.checked, box.indeterminate]).toEqual([false, true])
})

it('leaves a disabled control as it is', async () => {
  const onChange = vi.fn()
  render(
    <>
      <Switch disabled onCheckedChange={onChange}>
        Sound
      </Switch>
      <Checkbox disabled onCheckedChange={onChange}>
        Texts
      </Checkbox>
    </>,
  )
  // Clicking the label text would toggle an enabled control.
  for (const name of ['Sound', 'Texts']) await userEvent.click(screen.getByText(name))
  expect(onChange).not.toHaveBeenCalled()
})

it('chooses one of a group', async () => {
  const onValueChange = vi.fn()
  render(
    <RadioGroup aria-label="Corner" defaultValue="left" onValueChange={onValueChange}>
      <Radio value="left">Left</Radio>
      <Radio value="right">Right</Radio>
    </RadioGroup>,
  )
  // Without a `value` prop the group keeps the choice itself, starting from `defaultValue`.
  expect(screen.getByRole('radio', { name: 'Left', checked: true })).toBeTruthy()
  await userEvent.click(screen.getByText('Right'))
  expect(onValueChange).toHaveBeenCalledExactlyOnceWith('right')
  expect(screen.getByRole('radio', { name: 'Right', checked: true })).toBeTruthy()
})
