/*
 * Checks that the address of a page within the app is returned unchanged, and that missing
 * addresses, other sites and pages such as the sign-in page lead to the start page.
 */
import { expect, it } from 'vitest'
import { getReturnPathOrHome } from './return-path'

it.each([
  ['/voicemails/55?tab=new&q=a%20b#top', '/voicemails/55?tab=new&q=a%20b#top'],
  ['/settings/profile', '/settings/profile'],
  [null, '/'],
  ['', '/'],
  ['settings', '/'],
  ['https://elsewhere.example/calls', '/'],
  ['//elsewhere.example', '/'],
  ['/\\elsewhere.example', '/'],
  ['/\t/elsewhere.example', '/'],
  ['//[', '/'],
  ['/select-pbx?returnUrl=%2Fcalls', '/'],
  ['/calls/../login', '/'],
])('for %j, returns %s', (returnUrl, path) => {
  expect(getReturnPathOrHome(returnUrl)).toBe(path)
})
