import { expect, it, vi } from 'vitest'
import * as reader from '@/ui/pdf/count-pdf-pages'
import { wrapWords } from './cover-page'
import { countFaxPages, createFaxDocuments, findDuplicateFaxDocumentKeys, moveFaxDocument } from './documents'
import { inspectFaxDocument } from './inspect-document'

const file = (content: string, name = 'a.pdf', type = 'application/pdf') =>
  new File([content], name, { type })
const MEGA = 1024 * 1024

it.each([
  ['marks with and without a blank, and not their tree', '/Type/Pages /Type /Page>> /Type/Page/Parent', 2],
  ['a mark across two chunks', `${' '.repeat(MEGA - 5)}/Type/Page ${' '.repeat(MEGA)}/Type/Page `, 2],
  ['no marks', 'damaged', 1],
])('estimates the pages of a PDF that cannot be opened: %s', async (_what, content, pageCount) => {
  expect(await inspectFaxDocument(file(content))).toEqual({ pageCount, problem: 'damaged' })
})

it('counts the pages of PDFs, even without a MIME type, and one page for any other file', async () => {
  const count = vi.spyOn(reader, 'countPdfPages').mockResolvedValue(3)
  const filledIn = '/Type/Page /Type/Page /Type/Page /Type/Page '
  const documents = createFaxDocuments([
    file(filledIn),
    file(filledIn, 'B.PDF', ''),
    file('x', 'a.png', 'image/png'),
  ])
  expect(await countFaxPages(documents)).toBe(7)
  expect(await countFaxPages(documents)).toBe(7)
  expect(count).toHaveBeenCalledTimes(2)
})

it('reports a PDF without its end as damaged, even if the reader can open it', async () => {
  vi.spyOn(reader, 'countPdfPages').mockResolvedValue(3)
  const inspect = (content: string) => inspectFaxDocument(file(content))
  expect(await inspect(`%PDF-1.7 ${' '.repeat(2000)}%%EOF\r\n`)).toEqual({ pageCount: 3 })
  // A document that was changed later contains several end marks.
  expect(await inspect(`%PDF-1.7 %%EOF ${' '.repeat(2000)}`)).toEqual({ pageCount: 3, problem: 'damaged' })
})

it('sorts the files of each drop by name and number, and keeps those of a sub-folder together', () => {
  const names = ['scan-11.png', 'Scan-2.png', 'scan-1.png', 'b/scan-1.png', 'a/scan-10.png', 'a/scan-9.png']
  const files: File[] = names.map(path => Object.assign(file('', path.replace(/.*\//, '')), { path }))
  expect(
    createFaxDocuments(files)
      .map(entry => files.indexOf(entry.file))
      .map(index => names[index]),
  ).toEqual(['a/scan-9.png', 'a/scan-10.png', 'b/scan-1.png', 'scan-1.png', 'Scan-2.png', 'scan-11.png'])
})

it.each([
  ['one two three', ['one two', 'three']],
  ['see incomprehensible words', ['see', 'incompre', 'hensible', 'words']],
  ['明天上午九点请带病历来', ['明天上午九点请带', '病历来']],
  ['', ['']],
])('wraps %j at spaces, and breaks only words that are longer than a line', (text, lines) => {
  expect(wrapWords(text, line => line.length <= 8)).toEqual(lines)
})

it('finds duplicates by path and size, whether a file was dropped or picked', () => {
  const paths = ['/scan.png', '/a/scan.png', '/b/scan.png', './scan.png']
  const documents = paths.flatMap(path =>
    createFaxDocuments([Object.assign(file('one', 'scan.png'), { path })]),
  )
  expect([...findDuplicateFaxDocumentKeys(documents)]).toEqual([documents[3]?.key])
})

it('moves no document out of the list', () => {
  const documents = createFaxDocuments([file('one'), file('one'), file('other one')])
  const keys = documents.map(({ key }) => key)
  expect(moveFaxDocument(documents, 2, 0)?.map(({ key }) => key)).toEqual([keys[2], keys[0], keys[1]])
  expect(moveFaxDocument(documents, 0, -1)).toBeUndefined()
})
