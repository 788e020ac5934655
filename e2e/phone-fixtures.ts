// Softphones in real pages. Each microphone plays its own tone, so that tests can check which party hears which.
import type { BrowserContext, Page } from '@playwright/test'
import type { AppSettings } from '@/core/settings/stored-settings'
import type { CallStatus, PhoneCall } from '../bridge/calls'
import { getHeadlessShellLaunchOptions } from '../stage/chromium'
import { hearsTone, installMockMicrophone } from '../stage/page-sound'
import type { HeadlessPhoneControls } from '../stage/phone-page/phone-page'
import { openSignedInWithWebPhone } from '../stage/signed-in-page'
import { test as base, expect } from './fixtures'

export { expect }

const PBX_ID = 7
const POLL_INTERVAL_MS = 100
const LISTENING_MS = 300

/** A page whose call audio can be checked. */
export class PageWithCallAudio {
  constructor(readonly page: Page) {}

  async expectToHear(...tones: number[]): Promise<void> {
    await this.expectSound(tones, true)
  }

  async expectSilence(...tones: number[]): Promise<void> {
    await this.expectSound(tones, false)
  }

  private async expectSound(tones: number[], isHeard: boolean): Promise<void> {
    const hears = (tone: number) => this.page.evaluate(hearsTone, [tone, LISTENING_MS] as const)
    await expect(async () =>
      expect(await Promise.all(tones.map(hears))).toEqual(tones.map(() => isHeard)),
    ).toPass()
  }
}

/** A user's softphone without the screens of the app. */
export class Phone extends PageWithCallAudio {
  do<Name extends keyof HeadlessPhoneControls>(
    name: Name,
    ...parameters: Parameters<HeadlessPhoneControls[Name]>
  ): Promise<Awaited<ReturnType<HeadlessPhoneControls[Name]>>> {
    return this.page.evaluate(
      ([name, parameters]) => Reflect.apply(Reflect.get(window.phone, name), window.phone, parameters),
      [name, parameters] as const,
    )
  }

  /** Waits until the calls have exactly these states, and returns them. */
  async expectCalls(...statuses: CallStatus[]): Promise<PhoneCall[]> {
    await expect.poll(async () => (await this.do('calls')).map(call => call.status)).toEqual(statuses)
    return this.do('calls')
  }
}

interface PhoneStage {
  /** Opens a page whose microphone plays a tone of this frequency. Resolves once the phone is ready. */
  openPhone: (username: string, hertz: number, prepare?: (page: Page) => Promise<void>) => Promise<Phone>
  /** Opens the whole app with a phone. Needs `test.use({ build: 'release' })`. */
  openDesk: (
    username: string,
    hertz: number,
    webPhone?: Partial<AppSettings['webPhone']>,
  ) => Promise<PageWithCallAudio>
  /** Creates a browser context whose pages have a microphone with this tone. */
  openContext: (hertz: number) => Promise<BrowserContext>
}

export const test = base.extend<PhoneStage>({
  build: 'phone',
  hasPbx: true,
  openContext: async ({ browser }, use) =>
    use(async hertz => {
      const context = await browser.newContext({ ignoreHTTPSErrors: true, permissions: ['microphone'] })
      await context.addInitScript(voice => {
        window.voice = voice
      }, hertz)
      await context.addInitScript(installMockMicrophone)
      return context
    }),
  openPhone: async ({ openContext, service }, use) =>
    use(async (username, hertz, prepare) => {
      const page = await (await openContext(hertz)).newPage()
      await prepare?.(page)
      await page.goto(service.webUrl)
      const phone = new Phone(page)
      await phone.do('begin', service.accounts.signIn(username), PBX_ID)
      await expect.poll(() => phone.do('status'), { intervals: [POLL_INTERVAL_MS] }).toBe('READY')
      return phone
    }),
  openDesk: async ({ openContext, service }, use) =>
    use(async (username, hertz, webPhone) => {
      const requestCount = service.pbx.requests.length
      const page = await openSignedInWithWebPhone(
        await openContext(hertz),
        service,
        username,
        webPhone && { webPhone },
      )
      // A phone subscribes to the parking lots as soon as it has registered.
      const getRequestMethods = () => service.pbx.requests.slice(requestCount).map(request => request.method)
      await expect.poll(getRequestMethods, { intervals: [POLL_INTERVAL_MS] }).toContain('SUBSCRIBE')
      return new PageWithCallAudio(page)
    }),
  launchOptions: [
    getHeadlessShellLaunchOptions(['--autoplay-policy=no-user-gesture-required']),
    { scope: 'worker' },
  ],
})
