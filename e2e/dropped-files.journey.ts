import { writeFileSync } from 'node:fs'
import { openSignedIn } from '../stage/signed-in-page'
import { expect, test } from './fixtures'

test('a file dropped outside a drop zone does not open, and dragged text can still be dropped into a field', async ({
  context,
  service,
}, testInfo) => {
  const page = await openSignedIn(context, service, 'anna', '/faxes')
  const search = page.getByRole('main').getByRole('textbox', { name: 'Search faxes' })
  await expect(search).toBeVisible()
  const letter = testInfo.outputPath('letter.txt')
  writeFileSync(letter, 'Hello')

  // Only the browser's own protocol can drag a file from this machine.
  const browser = await context.newCDPSession(page)
  const drop = async (x: number, y: number, data: { items: object[]; files?: string[] }) => {
    for (const type of ['dragEnter', 'dragOver', 'drop'] as const) {
      const dragged = { dragOperationsMask: 1, ...data } as never
      await browser.send('Input.dispatchDragEvent', { type, x, y, data: dragged })
    }
  }
  // The browser opens a dropped file unless a listener prevents the default action.
  const dragged = await page.evaluateHandle(() => ({
    outcome: new Promise(resolve => {
      const answer = ({ defaultPrevented, dataTransfer }: DragEvent) =>
        resolve([defaultPrevented, dataTransfer?.dropEffect])
      window.addEventListener('dragover', answer, { once: true })
    }),
  }))
  await drop(700, 400, { items: [], files: [letter] })
  expect(await dragged.evaluate(({ outcome }) => outcome)).toEqual([true, 'none'])

  const field = await search.boundingBox()
  if (!field) throw new Error('The search is hidden.')
  const text = { mimeType: 'text/plain', data: '555' }
  await drop(field.x + field.width / 2, field.y + field.height / 2, { items: [text] })
  await expect(search).toHaveValue('555')
})
