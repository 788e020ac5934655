/*
 * Drives the switch, checkbox and radio controls through simulated key presses and clicks, and
 * compares what they report with what the DOM shows. Elements are found by role, accessible name
 * and checked state, so a broken label or role fails a test as surely as a wrong callback.
 */
import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { createRef } from 'react'
import { expect, it, vi } from 'vitest'
import { Checkbox } from './checkbox'
import { Radio, RadioGroup } from './radio'
import { Switch } from './switch'

// The space key turns the switch on and the click on its label turns it off again, hence the calls
// `[true]` and then `[false]`.
it('can be toggled by keyboard and by its label, and passes its input to the ref', async () => {
  const onCheckedChange = vi.fn()
  const ref = createRef<HTMLInputElement>()
  render(
    <Switch ref={ref} onCheckedChange={onCheckedChange}>
      Sound
    </Switch>,
  )
  await userEvent.tab()
  expect(document.activeElement).toBe(ref.current)
  await userEvent.keyboard(' ')
  expect(screen.getByRole('switch', { name: 'Sound', checked: true })).toBe(ref.current)
  await userEvent.click(screen.getByText('Sound'))
  expect(onCheckedChange.mock.calls).toEqual([[true], [false]])
})

it('keeps the state from its props when the caller ignores a change, and reports the next click too', async () => {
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
  // A browser toggles an input by itself on each click. The second click on the switch reports
  // `true` again only if the input went back to `checked={false}` after the first. Otherwise it
  // would report `false`.
  for (const input of [control, control, box, box]) await userEvent.click(input)
  expect(onCheckedChange.mock.calls).toEqual([[true], [true], [true], [true]])
  expect([control.checked, box.indeterminate]).toEqual([false, true])
})

it('ignores clicks on the label of a disabled control', async () => {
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
  // The clicks go to the label text, because a label passes its clicks on to its input.
  for (const name of ['Sound', 'Texts']) await userEvent.click(screen.getByText(name))
  expect(onChange).not.toHaveBeenCalled()
})

it('selects one option of a radio group', async () => {
  const onValueChange = vi.fn()
  render(
    <RadioGroup aria-label="Corner" defaultValue="left" onValueChange={onValueChange}>
      <Radio value="left">Left</Radio>
      <Radio value="right">Right</Radio>
    </RadioGroup>,
  )
  expect(screen.getByRole('radio', { name: 'Left', checked: true })).toBeTruthy()
  await userEvent.click(screen.getByText('Right'))
  expect(onValueChange).toHaveBeenCalledExactlyOnceWith('right')
  expect(screen.getByRole('radio', { name: 'Right', checked: true })).toBeTruthy()
})
