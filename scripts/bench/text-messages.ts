// Receiving texts while the user writes one, with long lists of both threads and messages.
import type { Locator } from '@playwright/test'
import messageGroups from '../../local-service/records/message-groups'
import { openSignedIn } from '../../stage/signed-in-page'
import { countRenderedComponents, installRenderCounter } from './render-counter'
import type { BenchContext, Measurement } from './stage'

const THREADS = 3_000
const MESSAGES = 1_000
const SETTLING_MS = 3_000

const LONG_THREAD = { name: 'Nora Lindqvist', number: '+12025560002' }
const OTHER_NUMBER = '+12025560005'

export async function measureTextMessages({ browser, service }: BenchContext): Promise<Measurement[]> {
  const context = await browser.newContext()
  try {
    await context.addInitScript(installRenderCounter)
    const page = await openSignedIn(context, service, 'anna')
    await page.getByRole('button', { name: /^Text/ }).click()
    const threads = page.locator('[data-scrolling-list]')
    await threads.getByRole('button', { name: LONG_THREAD.name }).click()
    const input = page.getByRole('textbox', { name: `Message ${LONG_THREAD.name}` })
    const messages = page.getByRole('region', { name: LONG_THREAD.name })
    await input.pressSequentially('Few')
    const few = await countRenderedComponents(page, () => input.press('x'))
    await scrollUntil(messages, MESSAGES, () => messages.getByRole('listitem').count())
    await messages.evaluate(box => box.scrollTo(0, 0))
    await page.waitForTimeout(SETTLING_MS)
    const many = await countRenderedComponents(page, () => input.press('x'))

    const readLoaded = async () =>
      Number(await threads.getByRole('listitem').first().getAttribute('aria-setsize'))
    await scrollUntil(threads, THREADS, readLoaded)
    await threads.evaluate(list => list.scrollTo(0, 0))
    await page.waitForTimeout(SETTLING_MS)
    const { receiveText, receiveMany } = service.get(messageGroups)
    const received = await countRenderedComponents(page, async () => {
      receiveText({ text: 'Hello', from: OTHER_NUMBER })
      await threads.getByText('Hello').waitFor()
    })

    await page.waitForTimeout(SETTLING_MS)
    const countBefore = service.requests.length
    receiveMany({ from: LONG_THREAD.number })
    await messages.getByText('Text 100 of 100').waitFor()
    await page.waitForTimeout(SETTLING_MS)
    const requests = service.requests.length - countBefore
    return [
      {
        label: `a key typed under ${MESSAGES} messages`,
        value: `renders ${many.rendered} of ${many.mounted} components`,
        limit: `${few.rendered}, as under 25`,
        isWithin: many.rendered <= few.rendered,
      },
      {
        label: `a text to one of ${THREADS} threads`,
        value: `renders ${received.rendered} of ${received.mounted} components`,
        limit: 'a tenth',
        isWithin: received.rendered <= received.mounted / 10,
      },
      {
        label: '100 texts to the open thread within a second',
        value: `${requests} requests, and the last one shows`,
        limit: '10 requests',
        isWithin: requests <= 10,
      },
    ]
  } finally {
    await context.close()
  }
}

/** Scrolls until enough entries are loaded: upwards in the messages, downwards in the threads. */
async function scrollUntil(list: Locator, minCount: number, count: () => Promise<number>): Promise<void> {
  while ((await count()) < minCount) {
    await list.evaluate(box => {
      const isReversed = getComputedStyle(box).flexDirection === 'column-reverse'
      box.scrollTo(0, isReversed ? -box.scrollHeight : box.scrollHeight)
    })
    await list.page().waitForTimeout(20)
  }
}
