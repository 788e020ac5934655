import { expect, it } from 'vitest'
import { hasUnsavedWorkInAnyTab, protectUnsavedWork } from './unsaved-work'

it('finds the unsaved work of this tab in a browser without locks', async () => {
  expect('locks' in navigator).toBe(false)
  const stopProtection = protectUnsavedWork()
  expect(await hasUnsavedWorkInAnyTab()).toBe(true)
  stopProtection()
  expect(await hasUnsavedWorkInAnyTab()).toBe(false)
})
