// Softphones in real pages, each with a microphone that hears a tone of its own, and people outside who call them.
import type { BrowserContext, Page } from '@playwright/test'
import { chromiumOptions } from '../scripts/chromium'
import type { CallStatus, PhoneCall } from '../shell/bridge/contract'
import { test as base, expect } from './fixtures'
import type { TestPhone } from './phone-page/phone-page'

export { expect }

const PBX_ID = 7
const PROMPT_MS = 100

/** One person's phone. */
export class Phone {
  constructor(readonly page: Page) {}

  do<Name extends keyof TestPhone>(
    name: Name,
    ...given: Parameters<TestPhone[Name]>
  ): Promise<Awaited<ReturnType<TestPhone[Name]>>> {
    return this.page.evaluate(
      ([name, given]) => Reflect.apply(Reflect.get(window.phone, name), window.phone, given),
      [name, given] as const,
    )
  }

  /** The calls of the list, once there are as many with these states. */
  async expectCalls(...statuses: CallStatus[]): Promise<PhoneCall[]> {
    await expect.poll(async () => (await this.do('calls')).map(call => call.status)).toEqual(statuses)
    return this.do('calls')
  }

  async expectToHear(...tones: number[]): Promise<void> {
    const hears = (tone: number) => this.do('hears', tone)
    await expect(async () =>
      expect(await Promise.all(tones.map(hears))).toEqual(tones.map(() => true)),
    ).toPass()
  }

  async expectSilence(...tones: number[]): Promise<void> {
    const hears = (tone: number) => this.do('hears', tone)
    await expect(async () =>
      expect(await Promise.all(tones.map(hears))).toEqual(tones.map(() => false)),
    ).toPass()
  }
}

interface PhoneStage {
  /** Opens a page for this person, who speaks a tone of so many hertz, and waits until the phone is ready. */
  openPhone: (username: string, hertz: number, prepare?: (page: Page) => Promise<void>) => Promise<Phone>
}

export const test = base.extend<PhoneStage>({
  build: 'phone',
  hasPbx: true,
  openPhone: async ({ browser, service }, use) => {
    const contexts: BrowserContext[] = []
    await use(async (username, hertz, prepare) => {
      const context = await browser.newContext({ ignoreHTTPSErrors: true, permissions: ['microphone'] })
      contexts.push(context)
      const page = await context.newPage()
      await page.addInitScript(voice => {
        window.voice = voice
      }, hertz)
      await prepare?.(page)
      await page.goto(service.webUrl)
      const phone = new Phone(page)
      await phone.do('begin', service.people.signIn(username), PBX_ID)
      await expect.poll(() => phone.do('status'), { intervals: [PROMPT_MS] }).toBe('READY')
      return phone
    })
    await Promise.all(contexts.map(context => context.close()))
  },
  launchOptions: [chromiumOptions(['--autoplay-policy=no-user-gesture-required']), { scope: 'worker' }],
})
