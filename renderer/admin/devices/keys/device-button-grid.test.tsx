/*
 * Runs the key grid in a small parent that owns the keys, drives it by clicks and typing as a user
 * would, and checks both the visible fields and the keys that the grid hands back. Phone lines and
 * voicemail boxes are put into the shared query cache before each test, under the same query keys
 * that the grid reads. The parent copies its state to `keys` on each render, so a test reads that
 * variable after awaiting an action.
 */
import { QueryClientProvider } from '@tanstack/react-query'
import { render, screen, within } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { useState } from 'react'
import { beforeEach, expect, it, vi } from 'vitest'
import { queryClient } from '@/core/cache/query-client'
import '@/core/texts/app-i18n'
import { phoneLinesQuery, sharedVoicemailBoxesQuery } from '../device-queries'
import type { PhoneKey } from '../key-layout'
import { DeviceButtonGrid } from './device-button-grid'

const PBX = 3
const onError = vi.fn()
let keys: readonly PhoneKey[] = []

beforeEach(() => {
  onError.mockClear()
  queryClient.clear()
  // Gives Anna, Ben and Cora the ids 71 to 73 and the numbers 201 to 203. Anna's id is the primary
  // extension in `Editor`, so Ben is the first one that another key can watch.
  const lines = ['Anna', 'Ben', 'Cora'].map((name, index) => ({
    id: 71 + index,
    number: String(201 + index),
    name,
    userId: undefined,
  }))
  queryClient.setQueryData(phoneLinesQuery(PBX).queryKey, lines)
  // An empty list means that there are no shared boxes. Without this entry the data would be
  // undefined, which stands for "not loaded yet".
  queryClient.setQueryData(sharedVoicemailBoxesQuery(PBX).queryKey, [])
})

function Editor({ stored, name }: { stored: PhoneKey[]; name: string | undefined }) {
  // `stored` counts just for the first render. A later `rerender` with other props keeps the
  // edited keys, which the tests that switch the model rely on.
  const [buttons, setButtons] = useState<readonly PhoneKey[]>(stored)
  keys = buttons
  return (
    <QueryClientProvider client={queryClient}>
      <DeviceButtonGrid
        pbxId={PBX}
        sidecarEnabled={false}
        primaryExtensionId={71}
        model={name ? toModel(name) : undefined}
        buttons={buttons}
        onChange={setButtons}
        onButtonValidationError={onError}
      />
    </QueryClientProvider>
  )
}

/**
 * The models differ just in their name, so a difference in behavior between two of them comes from
 * the name. Each has five keys and no expansion module.
 */
function toModel(name: string) {
  return {
    id: 1,
    name,
    manufacturer_id: 1,
    manufacturer_name: '',
    dss_key_count: 5,
    sidecar_supported: false,
    supports_wifi: false,
    supports_acoustic_shield: false,
    supports_nat: true,
  }
}

const user = userEvent.setup()
const getField = (name: string) => screen.getByLabelText(name)
/**
 * A key without a label shows its function, and a blank key leaves just the position and a space,
 * such as "3 ".
 */
const getKeyLabels = () => keys.map(key => `${key.display_count} ${key.button_label || key.button_function}`)

async function selectOption(name: string, option: string) {
  await user.click(getField(name))
  await user.click(screen.getByRole('option', { name: option }))
}

// The first key counts as a line although nothing is stored for it, so a line on key 3 is the
// second one. "Cancel" brings back the keys from before that step, which still include the
// rollover.
it('asks for confirmation of a second line, and removes it after "Cancel"', async () => {
  const { rerender } = render(<Editor stored={[]} name="T54W" />)
  await selectOption('Function 2', 'Rollover')
  await selectOption('Function 3', 'Line')
  const dialog = screen.getByRole('dialog', { name: 'Multiple Line buttons detected' })
  await user.click(within(dialog).getByRole('button', { name: 'Cancel' }))
  expect(getKeyLabels()).toEqual(['2 rollover'])

  rerender(<Editor stored={[]} name="W60B" />)
  await selectOption('Function 3', 'Line')
  // The rollover on key 2 is still there from the first half, so this looks for one entry instead
  // of comparing the whole list.
  expect(getKeyLabels()).toContain('3 Line 3')
  expect(screen.queryByText('Multiple Line buttons detected')).toBeNull()
})

it('does not ask about stored lines when the model has loaded', async () => {
  const stored: PhoneKey[] = [
    { type: 'LineButton', display_count: 2, button_function: 'line', extension: 72 },
  ]
  const { rerender } = render(<Editor stored={stored} name={undefined} />)
  screen.getByText('Select a device model to see button slots.')
  rerender(<Editor stored={stored} name="T54W" />)
  // The banner and the dialog share this title. One match together with no dialog means that just
  // the banner is shown.
  expect(screen.getAllByText('Multiple Line buttons detected')).toHaveLength(1)
  expect(screen.queryByRole('dialog')).toBeNull()
})

// Typing passes through "*10", the number of a preset, on the way to "*100 5". The key must stay a
// plain speed dial, and the space in the number must survive.
it('accepts a typed number that begins like a preset', async () => {
  render(<Editor stored={[]} name="T54W" />)
  await selectOption('Function 2', 'Speed Dial')
  await user.type(getField('Value 2'), '*100 5')
  expect(keys[0]).toMatchObject({ button_function: 'speed_dial', speed_dial_value: '*100 5' })
  expect(getField('Function 2').textContent).toBe('Speed Dial')
})

// The menu doesn't offer `dtmf` with this number, so the field shows the key's label instead.
// Closing the menu without a choice must not replace the stored key, while choosing "Blank" does.
it('keeps an unknown function when Enter opens and closes its menu', async () => {
  const gate: PhoneKey = {
    type: 'LineButton',
    display_count: 2,
    button_function: 'dtmf',
    speed_dial_value: '*77',
    button_label: 'Gate',
  }
  render(<Editor stored={[gate]} name="T54W" />)
  getField('Function 2').focus()
  await user.keyboard('{Enter}{Enter}')
  expect(screen.queryByRole('listbox')).toBeNull()
  expect(getField('Function 2').textContent).toBe('Gate')
  await selectOption('Function 2', 'Blank')
  expect(getField('Function 2').textContent).toBe('Blank')
})

it('shows what prevents saving a layout', async () => {
  render(<Editor stored={[]} name="T54W" />)
  expect(onError).toHaveBeenLastCalledWith(false)
  // Both keys start with the first extension they can watch, which is Ben, so the second selection
  // creates the conflict. Moving key 3 to Cora resolves it for both.
  await selectOption('Function 2', 'BLF / Presence')
  await selectOption('Function 3', 'BLF / Presence')
  expect(onError).toHaveBeenLastCalledWith(true)
  expect(screen.getAllByText('Several BLF / Presence buttons watch this extension.')).toHaveLength(2)
  expect(getField('Value 2').ariaInvalid).toBe('true')
  await selectOption('Value 3', '203 - Cora')
  expect(onError).toHaveBeenLastCalledWith(false)
  expect(getKeyLabels()).toEqual(['2 Ben', '3 Cora'])
})

it('moves a key with the arrow keys and keeps its focus, but never moves it above the first key', async () => {
  render(<Editor stored={[]} name="T54W" />)
  await selectOption('Function 4', 'Parking Lot')
  getField('Move button 4 by the arrow keys').focus()
  // Two presses move the key from 4 to 3 and then to 2. The third has no effect, because position
  // 1 is reserved for the first key.
  await user.keyboard('{ArrowUp}{ArrowUp}{ArrowUp}')
  expect(getKeyLabels()).toEqual(['2 P1', '3 ', '4 '])
  expect(document.activeElement).toBe(getField('Move button 2 by the arrow keys'))
})
