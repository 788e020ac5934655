// A receptionist works without a mouse, and views the pages at 200 % zoom.
import type { Locator, Page } from '@playwright/test'
import calls from '../local-service/records/calls'
import messageGroups from '../local-service/records/message-groups'
import voicemails from '../local-service/records/voicemails'
import { expect, test } from './phone-fixtures'

/**
 * A window of 1366 by 768 pixels has half as many CSS pixels each way at 200 % zoom, so this
 * viewport gives the pages the same room without zooming.
 */
const ZOOMED = { width: 683, height: 384 }

test.use({ build: 'release' })

test('calls are answered and transferred by keyboard alone at 200 % zoom', async ({ openDesk, service }) => {
  const caller = service.pbx.getExternalPhone('+12025550101', 'Jane Roe')
  const [{ page }, mia] = await Promise.all([openDesk('anna', 500), openDesk('mia', 800)])
  await page.setViewportSize(ZOOMED)
  await expect(page.getByRole('heading', { name: 'Calls', exact: true })).toBeFocused()
  // The focus starts on the page's heading, and the button comes before it in the tab order, hence
  // the way back with Shift+Tab.
  await tabTo(page, page.getByRole('button', { name: 'Web Phone', exact: true }), 'Shift+Tab')
  await press(page, 'Enter')
  await expect(page.getByRole('heading', { name: 'Web Phone' })).toBeFocused()

  // The call is not awaited, because the test has to answer it while it rings. No Tab follows
  // either: the Accept button must take the focus by itself.
  void caller.call('anna')
  await expect(page.getByRole('button', { name: 'Accept Call' })).toBeFocused()
  await press(page, 'Enter')
  const main = page.getByRole('main')
  await expect(main.getByRole('button', { name: 'Transfer', exact: true })).toBeEnabled()
  // The cards of calls leave little space for the buttons of the sections.
  await tabTo(page, page.getByRole('button', { name: 'Calls', exact: true }), 'Shift+Tab', 30)
  // Starting from the Calls button, this goes forward through everything up to Transfer, and press
  // checks each stop on the way for being covered. The way can exceed the default of 15 presses.
  await tabTo(page, main.getByRole('button', { name: 'Transfer', exact: true }), 'Tab', 30)
  await press(page, 'Enter')
  await expect(page.getByRole('textbox', { name: 'Transfer to number' })).toBeFocused()
  const colleague = main.getByRole('button', { name: 'Transfer Call: Mia Hart, 1003' })
  await tabTo(page, colleague)
  // A focused button may still be partly scrolled out of view. A ratio of 1 demands that all of it
  // is inside the small viewport.
  await expect(colleague).toBeInViewport({ ratio: 1 })
  await press(page, 'Enter')
  await mia.page.getByRole('button', { name: 'Accept Call' }).click()
  // Mia's desk was opened with 800 and Anna's with 500, so hearing 800 tells a completed transfer
  // from a call that is still with Anna.
  await expect.poll(() => caller.hears(800)).toBe(true)
  await expect(page.getByRole('textbox', { name: 'Phone number to call' })).toBeFocused()
})

test('voicemails, texts and missed calls are handled by keyboard alone', async ({ openDesk, service }) => {
  const from = '+12025560003'
  // The records exist before the desk opens. The text carries only the number, while the missed
  // call from the same number also brings the name that the conversation is looked up by later.
  service.get(calls).miss({ from, name: 'Omar Haddad' })
  service.get(voicemails).leave({ name: 'Sita Rai' })
  service.get(messageGroups).receiveText({ from, text: 'Are you open today?' })
  const { page } = await openDesk('anna', 500)
  await page.setViewportSize(ZOOMED)
  await expect(page.getByRole('heading', { name: 'Calls', exact: true })).toBeFocused()
  const main = page.getByRole('main')
  // One pattern has to match both the button in the navigation and the h1 of its page. It is
  // anchored only at the start, so other text may follow the name.
  const goTo = async (section: RegExp) => {
    await tabTo(page, page.getByRole('navigation').getByRole('button', { name: section }), 'Shift+Tab', 30)
    await press(page, 'Enter')
    await expect(page.getByRole('heading', { name: section, level: 1 })).toBeFocused()
  }

  await goTo(/^Voicemail/)
  const voicemail = main.getByRole('link', { name: 'Sita Rai' })
  await tabTo(page, voicemail)
  await press(page, 'Enter')
  await expect(main.getByRole('heading', { name: 'Sita Rai' })).toBeFocused()
  await tabTo(page, main.getByRole('button', { name: 'Delete', exact: true }))
  await press(page, 'Enter')
  await tabTo(page, page.getByRole('alertdialog').getByRole('button', { name: 'Delete' }))
  await press(page, 'Enter')
  await expect(voicemail).toHaveCount(0)
  // The focused button disappears together with the voicemail. The focus has to move to the first
  // link left in the list, or the next press would fail.
  await expect(main.locator('[data-index]').getByRole('link').first()).toBeFocused()

  await goTo(/^Text/)
  await tabTo(page, main.getByRole('button', { name: 'Omar Haddad', exact: true }))
  await press(page, 'Enter')
  await expect(main.getByRole('textbox', { name: 'Message Omar Haddad' })).toBeFocused()
  await page.keyboard.type('Until five.')
  await press(page, 'Enter')
  await expect(main.getByRole('listitem').filter({ hasText: 'Until five.' }).last()).toBeVisible()

  await goTo(/^Missed Calls/)
  const missedCall = main.getByRole('row').filter({ hasText: 'Omar Haddad' }).first()
  const assignee = missedCall.getByRole('combobox', { name: 'Assigned to Omar Haddad' })
  await tabTo(page, assignee)
  await press(page, 'Enter')
  await page.keyboard.type('Anna Peeters')
  await press(page, 'Enter')
  await expect(assignee).toHaveText('Anna Peeters')
  await tabTo(page, missedCall.getByRole('button', { name: /New Call/ }))
  await press(page, 'Enter')
  const number = page.getByRole('dialog', { name: 'New Call' }).getByRole('combobox')
  await expect(number).toBeFocused()
  await expect(number).toHaveValue('(202) 556-0003')
  await press(page, 'Enter')
  // Domestic calls are dialed without the country code.
  await expect.poll(() => service.pbx.getExternalPhone('2025560003').hears(500)).toBe(true)
  // The checks of press run before its key, so this Tab shows that the focus is still on an
  // uncovered element once the call has started.
  await press(page, 'Tab')
})

/** Presses a key, and fails if no element has the focus, or if others cover the focused one. */
async function press(page: Page, key: string): Promise<void> {
  // This is read once, without waiting. Callers therefore first wait for the expected focus after
  // a step that moves it.
  expect(await page.evaluate(() => document.activeElement === document.body)).toBe(false)
  // A panel may still be sliding in.
  await expect.poll(() => page.evaluate(findCoveredFocus)).toBeUndefined()
  await page.keyboard.press(key)
}

/** Returns the HTML of the focused element if another one covers it. */
function findCoveredFocus(): string | undefined {
  const focused = document.activeElement
  // The headings of some pages are for screen readers only.
  if (!focused || focused.matches('h1')) return undefined
  // Only the center is tested: a button at 100, 40 that is 80 wide and 20 high is probed at 140,
  // 50. Outside the viewport there is no element at that point, which counts as covered.
  const { left, top, width, height } = focused.getBoundingClientRect()
  const visible = document.elementFromPoint(left + width / 2, top + height / 2)
  return visible && (focused.contains(visible) || visible.contains(focused)) ? undefined : focused.outerHTML
}

/**
 * The focus is checked before each press, so a target that already has it costs none. If the
 * presses run out, the last expectation fails and names the target.
 */
async function tabTo(page: Page, target: Locator, key = 'Tab', maxPresses = 15): Promise<void> {
  const isFocused = () => target.evaluate(element => element === document.activeElement)
  for (let presses = 0; presses < maxPresses && !(await isFocused()); presses++) await press(page, key)
  await expect(target).toBeFocused()
}
