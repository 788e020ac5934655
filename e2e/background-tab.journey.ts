// In browsers started by Playwright, every page counts as visible. This test needs a hidden page, so it starts a
// browser itself.
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { createInterface } from 'node:readline'
import type { BrowserContext } from '@playwright/test'
import { connectPlaywright } from '../desktop-stand-in/chromium/playwright'
import { getChromiumLaunchOptions } from '../stage/chromium'
import { openSignedInWithWebPhone } from '../stage/signed-in-page'
import { test as base, expect } from './fixtures'

const test = base.extend<{ tabs: BrowserContext }>({
  hasPbx: true,
  // biome-ignore lint/correctness/noEmptyPattern: Playwright reads the required fixtures from this pattern.
  tabs: async ({}, use) => {
    const profile = await mkdtemp(join(tmpdir(), 'tabs-'))
    const { executablePath, args } = getChromiumLaunchOptions([
      '--headless=new',
      '--no-sandbox',
      '--no-first-run',
      '--ignore-certificate-errors',
      '--remote-debugging-port=0',
      `--user-data-dir=${profile}`,
      // Playwright may wait forever for the browser's own start page, which loads while it connects.
      'about:blank',
    ])
    const chromium = spawn(executablePath, args, { stdio: ['ignore', 'ignore', 'pipe'] })
    let address: string | undefined
    for await (const line of createInterface(chromium.stderr)) {
      address = /^DevTools listening on (.+)/.exec(line)?.[1]
      if (address) break
    }
    const browser = await connectPlaywright(address ?? '')
    const [context] = browser.contexts()
    if (!context) throw new Error('The browser has no window.')
    await use(context)
    const ended = once(chromium, 'exit')
    chromium.kill()
    await ended
    await rm(profile, { recursive: true, maxRetries: 5 })
  },
})

test('an incoming call rings audibly while another tab is in front, and can be rejected at once on return', async ({
  tabs,
  service,
}) => {
  const page = await openSignedInWithWebPhone(tabs, service, 'anna')
  await page.getByRole('button', { name: 'Web Phone', exact: true }).click()
  await expect(page.getByRole('textbox', { name: 'Phone number to call' })).toBeEnabled()
  await tabs.newPage()
  await expect.poll(() => page.evaluate(() => document.visibilityState)).toBe('hidden')
  const response = service.pbx.getExternalPhone('5550101001').call('anna')
  const readTone = () => document.querySelector<HTMLAudioElement>('#incoming-call-tone')?.currentTime
  await expect.poll(() => page.evaluate(readTone)).toBeGreaterThan(0)

  // Playwright's own click would wait until the button accepts clicks.
  const box = await page.getByRole('button', { name: 'Reject Call' }).boundingBox()
  if (!box) throw new Error('The call has no dialog.')
  await page.waitForTimeout(600)
  await page.bringToFront()
  await expect.poll(() => page.evaluate(() => document.visibilityState)).toBe('visible')
  await page.mouse.click(box.x + box.width / 2, box.y + box.height / 2)
  expect(await response).not.toBe(200)
})
