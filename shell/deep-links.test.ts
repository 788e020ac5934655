import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { DeepLinks, findDeepLink } from './deep-links'

const sentLinks: string[] = []
const createLinks = (launchLink: string | null = null) =>
  new DeepLinks(launchLink, link => sentLinks.push(link))

beforeEach(() => {
  vi.useFakeTimers()
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  sentLinks.length = 0
})
afterEach(() => vi.useRealTimers())

it.each([
  [['app', '--debug', 'tel:+15551234567'], 'tel:+15551234567'],
  [['app', 'https://a.example', 'vantri://calls', 'tel:1'], 'vantri://calls'],
  [['app', 'VANTRI://calls', 'mailto:a@b'], null],
])('reads from the command line %j the link %s', (commandLine, link) => {
  expect(findDeepLink(commandLine)).toBe(link)
})

it('stores the newest link until the page requests it, and returns it once', () => {
  const links = createLinks('tel:1')
  links.deliver('tel:2', 1_250)
  vi.runAllTimers()
  expect([links.consumeLink(), links.consumeLink(), sentLinks]).toEqual(['tel:2', null, []])
})

it('sends a link to a page that listens, and stores it if the page unloads before that', () => {
  const links = createLinks()
  links.consumeLink()
  links.deliver('tel:1', 750)
  expect(sentLinks).toEqual([])
  vi.runAllTimers()
  expect(sentLinks).toEqual(['tel:1'])
  links.deliver('tel:2', 750)
  links.handlePageUnload()
  vi.runAllTimers()
  expect([sentLinks, links.consumeLink()]).toEqual([['tel:1'], 'tel:2'])
})
