import { expect, it, vi } from 'vitest'
import { redirectFromRetiredHost } from './retired-host'

it.each([
  ['portal.vantri.example', 'https://app.vantri.example/calls/7?tab=a#notes'],
  ['app.vantri.example', undefined],
])('redirects from %s to %s', (hostname, target) => {
  const replace = vi.fn()
  const isLeaving = redirectFromRetiredHost({
    hostname,
    href: `https://${hostname}/calls/7?tab=a#notes`,
    replace,
  })
  expect([isLeaving, replace.mock.calls[0]?.[0]]).toEqual([target !== undefined, target])
})
