import { beforeEach, expect, it, vi } from 'vitest'
import { setApiEnvironment } from './environment'

beforeEach(() => vi.resetModules())

it.each([
  ['production_uk', 'https://api.uk.vantri.example', 'wss://realtime.uk.vantri.example:4000'],
  ['staging', 'https://api.staging.vantri.example', 'wss://realtime.staging.vantri.example:4000'],
  ['nowhere', 'https://api.vantri.example', 'wss://realtime.vantri.example:4000'],
])('keeps the hosts of %s until the page reloads', async (environment, api, realtime) => {
  localStorage.setItem('api-environment', environment)
  const { BaseUrl } = await import('./base-url')
  setApiEnvironment('local')
  expect([BaseUrl.VANTRI_API, BaseUrl.CHAT_RTM]).toEqual([api, realtime])
})
