import { act, render, screen, waitFor } from '@testing-library/react'
import { expect, it, vi } from 'vitest'
import { appToaster } from '@/core/announcements/toasts'
import * as crashReports from '@/core/logging/crash-reports'
import { setModalState } from '@/ui/dialog/modal-state'
import { DialogOnDemand } from './dialog-on-demand'

it('shows an error if a dialog fails to load, and tries again on the next click', async () => {
  vi.spyOn(crashReports, 'captureException').mockImplementation(() => {})
  const create = vi.spyOn(appToaster, 'create').mockReturnValue('')
  const load = vi
    .fn()
    .mockRejectedValueOnce(new Error('offline'))
    .mockResolvedValue(() => 'Park here')
  const open = () => act(() => setModalState('parkingModal', { open: true }))
  render(<DialogOnDemand modalKey="parkingModal" load={load} />)
  expect(load).not.toHaveBeenCalled()
  open()
  await waitFor(() => expect(create).toHaveBeenCalledWith(expect.objectContaining({ type: 'error' })))
  open()
  expect(await screen.findByText('Park here')).toBeDefined()
})
