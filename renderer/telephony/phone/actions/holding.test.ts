import { expect, it, vi } from 'vitest'
import { appToaster } from '@/core/page/toasts'
import { holdOthers } from './holding'

it('says here that a call in another tab could not be held: the next one is not taken', async () => {
  const createToast = vi.spyOn(appToaster, 'create')
  const held = [{ name: 'vantri-call other-tab a open' }]
  const request = async () => {
    throw new DOMException('The other tab did not let go in time.', 'TimeoutError')
  }
  vi.stubGlobal('navigator', { locks: { query: async () => ({ held }), request } })
  expect(await holdOthers(['next'])).toBe(false)
  expect(createToast).toHaveBeenCalledExactlyOnceWith(
    expect.objectContaining({ type: 'error', title: "Couldn't put the call on hold" }),
  )
  expect(await holdOthers(['a'])).toBe(true)
  expect(createToast).toHaveBeenCalledOnce()
  vi.unstubAllGlobals()
  createToast.mockRestore()
})
