import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, it, vi } from 'vitest'
import { SettingsCard } from './settings-card'
import { SettingsCardStack, SettingsPageBody, SettingsPanel } from './settings-layout'
import { SettingsToggleCard } from './settings-toggle-card'
import { SettingsToggleHeaderCard } from './settings-toggle-header-card'

it('reports one click for a click on the card, a click on its switch and the space key', async () => {
  const onClick = vi.fn()
  render(
    <SettingsPageBody>
      <SettingsPanel>
        <SettingsCardStack>
          <SettingsToggleCard label="Sound" subLabel="For new texts" isChecked onClick={onClick} />
        </SettingsCardStack>
      </SettingsPanel>
    </SettingsPageBody>,
  )
  const control = screen.getByRole('switch', { name: 'Sound', description: 'For new texts', checked: true })
  for (const target of [screen.getByText('For new texts'), control]) {
    await userEvent.click(target)
    expect(onClick).toHaveBeenCalledTimes(1)
    onClick.mockClear()
  }
  control.focus()
  await userEvent.keyboard(' ')
  expect(onClick).toHaveBeenCalledTimes(1)
})

it('does nothing while disabled', async () => {
  const onClick = vi.fn()
  render(<SettingsToggleCard label="Sound" isChecked={false} onClick={onClick} disabled />)
  await userEvent.click(screen.getByText('Sound'))
  await userEvent.click(screen.getByRole('switch'))
  expect(onClick).not.toHaveBeenCalled()
})

it('has a button to retry, which does not toggle the switch', async () => {
  const onClick = vi.fn()
  const onAlertRetry = vi.fn()
  render(
    <SettingsToggleCard
      label="Beta"
      isChecked={false}
      alertMessage="Not saved"
      retryLabel="Retry"
      {...{ onClick, onAlertRetry }}
    />,
  )
  expect(screen.getByRole('alert').textContent).toBe('Not saved')
  await userEvent.click(screen.getByRole('button', { name: 'Retry' }))
  expect([onAlertRetry.mock.calls.length, onClick.mock.calls.length]).toEqual([1, 0])
})

it('can be activated by keyboard when it has no control', async () => {
  const onClick = vi.fn()
  render(<SettingsCard label="Devices" onClick={onClick} />)
  await userEvent.tab()
  await userEvent.keyboard('{Enter}')
  expect(onClick).toHaveBeenCalledTimes(1)
})

it('shows the content for the state of its switch', async () => {
  const onClick = vi.fn()
  const card = { label: 'Voicemail', onClick, toggleOnContent: 'Greeting', toggleOffContent: 'Busy tone' }
  const { rerender } = render(<SettingsToggleHeaderCard {...card} isChecked />)
  expect([screen.queryByText('Greeting'), screen.queryByText('Busy tone')].map(Boolean)).toEqual([
    true,
    false,
  ])
  await userEvent.click(screen.getByRole('switch', { name: 'Voicemail' }))
  expect(onClick).toHaveBeenCalledTimes(1)
  rerender(<SettingsToggleHeaderCard {...card} isChecked={false} />)
  expect([screen.queryByText('Greeting'), screen.queryByText('Busy tone')].map(Boolean)).toEqual([
    false,
    true,
  ])
})
