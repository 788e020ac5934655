import { fireEvent, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, it, vi } from 'vitest'
import '@/core/texts/app-i18n'
import type { DeviceModel } from '../device-queries'
import { DevicePreviewCard } from './device-preview-card'
import { MacAddressInput } from './mac-address-input'
import { ModelSelect } from './model-select'

function toModel(id: number, name: string, manufacturer_name: string, image_url?: string): DeviceModel {
  return {
    id,
    name,
    manufacturer_id: 1,
    manufacturer_name,
    ...(image_url && { image_url }),
    dss_key_count: 1,
    sidecar_supported: false,
    supports_wifi: false,
    supports_acoustic_shield: false,
    supports_nat: true,
  }
}

it('offers the common models first, then all models by manufacturer', async () => {
  const models = [
    toModel(1, 'Desk 4', 'Zorvane'),
    toModel(2, 'T53', 'Yealink'),
    toModel(3, 'T54-W', 'Yealink'),
    toModel(4, 't54 w', 'Yealink'),
    toModel(5, 'Base', ''),
  ]
  const onChange = vi.fn()
  render(<ModelSelect value="" models={models} onChange={onChange} />)
  const field = screen.getByLabelText('Model')
  expect(field.textContent).toBe('Select device model…')
  await userEvent.click(field)
  const names = screen.getAllByRole('option').map(option => option.textContent)
  expect(names).toEqual(['t54 w', 'T53', 'Base', 'T53', 'T54-W', 't54 w', 'Desk 4'])
  await userEvent.click(screen.getByRole('option', { name: 'Desk 4' }))
  expect(onChange).toHaveBeenCalledWith(1, 6)
})

it('tries one image address after the other', () => {
  const model = toModel(1, 'T46U/T48U  S', 'Yealink', 'https://pictures.example/t46.png')
  const { rerender } = render(<DevicePreviewCard model={model} />)
  const sources: (string | null)[] = []
  for (let image = screen.queryByRole('img'); image; image = screen.queryByRole('img')) {
    sources.push(image.getAttribute('src'))
    fireEvent.error(image)
  }
  expect(sources).toEqual([
    'https://pictures.example/t46.png',
    '/assets/devices/t46u_t48u_s.jpg',
    '/assets/devices/t46u_t48u_s.png',
  ])
  screen.getByText('Preview unavailable for selected model.')
  rerender(<DevicePreviewCard model={toModel(2, 'T53', 'Yealink')} />)
  expect(screen.getByRole('img', { name: 'Yealink T53' }).getAttribute('src')).toBe('/assets/devices/t53.jpg')
})

it('copies the address as provisioning URLs contain it, and generates addresses that no manufacturer uses', async () => {
  const onChange = vi.fn()
  const field = (value: string) => <MacAddressInput showProvisioningCopy value={value} onChange={onChange} />
  const user = userEvent.setup()
  const { rerender } = render(field('aa:bb:cc:dd:ee'))
  const copy = screen.getByRole('button', { name: 'Copy MAC for provisioning URL' })
  expect(copy.ariaDisabled).toBe('true')
  rerender(field('AA-BB-CC-DD-EE-FF'))
  await user.click(copy)
  expect(await navigator.clipboard.readText()).toBe('aabbccddeeff')
  await screen.findByText('Copied aabbccddeeff')

  const generate = screen.getByRole('button', { name: 'Generate random MAC address' })
  for (let count = 0; count < 20; count++) fireEvent.click(generate)
  const addresses = onChange.mock.calls.map(([address]) => String(address))
  expect(new Set(addresses).size).toBe(20)
  for (const address of addresses) expect(address).toMatch(/^[\dA-F][26AE](:[\dA-F]{2}){5}$/)
})
