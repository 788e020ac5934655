// The switchboard "All clinics" with its 300 nodes: what dragging a node renders, the length of the frames, and the
// time to read, write and validate such a document.
import { readFileSync } from 'node:fs'
import { resolve } from 'node:path'
import type { Page } from '@playwright/test'
import switchboards from '../../local-service/records/switchboards'
import { SWITCHBOARD_EXTENSION_IDS } from '../../local-service/seed'
import { getStoredSwitchboardErrors } from '../../renderer/admin/switchboards/stored-switchboard-errors'
import { signIn } from '../../stage/signed-in-page'
import { countRenderedComponents, installRenderCounter } from './render-counter'
import { type BenchContext, type Measurement, median } from './stage'

const ROUNDS = 9
const STEPS = 40
const MAX_FRAME_MS = 32
const MAX_PASS_MS = 50
/** The most components that may render in a step of a drag: the node, its connections and those around them. */
const MAX_RENDERED = 60

export async function measureSwitchboards({
  browser,
  service,
  bundle,
}: BenchContext): Promise<Measurement[]> {
  const context = await browser.newContext({ viewport: { width: 1600, height: 900 } })
  try {
    await context.addInitScript(installRenderCounter)
    const page = await context.newPage()
    await page.goto(`${service.webUrl}/login?returnUrl=/admin/devices`)
    await signIn(page, service, 'grace')
    await page.getByRole('option', { name: 'Lakeside Clinics' }).click()
    await page.getByRole('link', { name: 'Switchboard', exact: true }).first().waitFor()
    const scripts: string[] = []
    page.on('request', request => {
      const { pathname } = new URL(request.url())
      if (pathname.endsWith('.js')) scripts.push(resolve(bundle, `.${pathname}`))
    })
    await page.goto(`${service.webUrl}/admin/switchboards`)
    await page.getByRole('link', { name: 'All clinics' }).waitFor()
    const early = scripts.filter(script => readFileSync(script, 'utf8').includes('react-flow__'))

    await page.getByRole('link', { name: 'All clinics' }).click()
    await page.locator('.react-flow__node').first().waitFor()
    await page.waitForTimeout(3000)
    const { rendered, mounted } = await countRenderedComponents(page, () => drag(page))
    const frames: number[] = []
    for (let round = 0; round < ROUNDS; round++)
      frames.push(await measureLongestFrame(page, () => drag(page)))
    const longestFrame = median(frames)
    const person = service.accounts.find('grace')
    const pass = measurePass(
      service.get(switchboards).read(person, SWITCHBOARD_EXTENSION_IDS.clinics).json_data,
    )
    const perStep = rendered / STEPS
    return [
      {
        label: 'the editor of switchboards, before it is opened',
        value: `${early.length} of its scripts loaded`,
        limit: '0',
        isWithin: early.length === 0,
      },
      {
        label: 'dragging one of 300 nodes',
        value: `renders ${perStep.toFixed(0)} of ${mounted} components a step`,
        limit: String(MAX_RENDERED),
        isWithin: perStep <= MAX_RENDERED,
      },
      {
        label: 'its longest frame',
        value: `${longestFrame.toFixed(0)} ms`,
        limit: `${MAX_FRAME_MS} ms`,
        isWithin: longestFrame <= MAX_FRAME_MS,
      },
      {
        label: 'reading, writing and checking the 300 nodes',
        value: `${pass.toFixed(0)} ms`,
        limit: `${MAX_PASS_MS} ms`,
        isWithin: pass <= MAX_PASS_MS,
      },
    ]
  } finally {
    await context.close()
  }
}

async function drag(page: Page): Promise<void> {
  const heading = page.locator('.react-flow__node header').nth(20)
  const box = await heading.boundingBox()
  if (!box) throw new Error('There is no node to drag.')
  const x = box.x + 4
  const y = box.y + box.height / 2
  await page.mouse.move(x, y)
  await page.mouse.down()
  await page.mouse.move(x + 60, y + 40, { steps: STEPS })
  await page.mouse.up()
}

async function measureLongestFrame(page: Page, action: () => Promise<void>): Promise<number> {
  await page.evaluate(() => {
    const counter = {
      longest: 0,
      last: 0,
      isOver: false,
      measure(now: number) {
        if (this.last) this.longest = Math.max(this.longest, now - this.last)
        this.last = now
        if (!this.isOver) requestAnimationFrame(next => this.measure(next))
      },
    }
    Object.assign(window, { frameNotes: counter })
    requestAnimationFrame(now => counter.measure(now))
  })
  await action()
  return page.evaluate(() => {
    const counter = Reflect.get(window, 'frameNotes')
    counter.isOver = true
    return Number(counter.longest)
  })
}

function measurePass(document: unknown): number {
  return median(
    Array.from({ length: ROUNDS }, () => {
      const started = performance.now()
      const errors = getStoredSwitchboardErrors(document)
      const duration = performance.now() - started
      if (errors.length > 0) throw new Error(`The document can't be saved: ${errors[0]?.message}`)
      return duration
    }),
  )
}
