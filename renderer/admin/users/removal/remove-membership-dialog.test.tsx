import { QueryClientProvider } from '@tanstack/react-query'
import { render, screen } from '@testing-library/react'
import { afterEach, expect, it } from 'vitest'
import { queryClient } from '@/core/cache/query-client'
import type { UserAccount } from '@/core/service/users'
import { getLegacyApiClient } from '@/core/session/service-client'
import { appI18n } from '@/core/texts/app-i18n'
import { ensureLocaleBundles } from '@/core/texts/language-bundles'
import { RemovePbxMembershipDialog } from './remove-membership-dialog'

afterEach(async () => {
  queryClient.clear()
  await appI18n.changeLanguage('en')
})

function renderDialog(user: UserAccount, response: object) {
  Object.assign(getLegacyApiClient().getHttpTransport(), { get: async () => response })
  render(
    <QueryClientProvider client={queryClient}>
      <RemovePbxMembershipDialog user={user} membership={user.pbx_users?.[0]} onClose={() => {}} />
    </QueryClientProvider>,
  )
}

it('names in Spanish the extensions and devices that prevent a removal, with the user in bold', async () => {
  await ensureLocaleBundles('es')
  await appI18n.changeLanguage('es')
  const membership = { id: 3, pbx_id: 7, assigned_extension_count: 1, assigned_device_count: 2 }
  const user = { id: 5, first_name: 'Iñaki', last_name: 'Gómez', pbx_users: [membership] } as UserAccount
  renderDialog(user, { ok: true, status: 200, headers: {}, data: user })
  const dialog = await screen.findByRole('dialog')
  expect(dialog.textContent).toContain(
    'Iñaki Gómez tiene 1 extensión asignada y 2 dispositivos asignados en este PBX.',
  )
  expect(dialog.querySelector('strong')?.textContent).toBe('Iñaki Gómez')
})

it('disables the removal if the assigned extensions and devices cannot be loaded', async () => {
  const user = {
    id: 5,
    first_name: 'Ida',
    last_name: 'Berg',
    pbx_users: [{ id: 3, pbx_id: 7 }],
  } as UserAccount
  renderDialog(user, { ok: false, status: 403, headers: {}, problem: 'CLIENT_ERROR', data: null })
  await screen.findByText('Something went wrong. Please try again.')
  expect(screen.getByRole('button', { name: 'Remove' }).ariaDisabled).toBe('true')
})
