import { writeFileSync } from 'node:fs'
import { openSignedIn } from '../stage/signed-in-page'
import { dropFromOutside } from './drag-fixtures'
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

  // The browser opens a dropped file unless a listener prevents the default action.
  const dragged = await page.evaluateHandle(() => ({
    outcome: new Promise(resolve => {
      const reportOutcome = ({ defaultPrevented, dataTransfer }: DragEvent) =>
        resolve([defaultPrevented, dataTransfer?.dropEffect])
      window.addEventListener('dragover', reportOutcome, { once: true })
    }),
  }))
  await dropFromOutside(page, { x: 700, y: 400 }, { files: [letter] })
  expect(await dragged.evaluate(({ outcome }) => outcome)).toEqual([true, 'none'])

  const field = await search.boundingBox()
  if (!field) throw new Error('The search is hidden.')
  const center = { x: field.x + field.width / 2, y: field.y + field.height / 2 }
  await dropFromOutside(page, center, { items: [{ mimeType: 'text/plain', data: '555' }] })
  await expect(search).toHaveValue('555')
})
