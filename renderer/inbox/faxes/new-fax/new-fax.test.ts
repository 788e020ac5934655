import { expect, it, vi } from 'vitest'
import * as reader from '@/ui/pdf/count-pdf-pages'
import { countPages, countTotalPages } from './count-pages'
import { wrapWords } from './cover-page'
import { findDuplicates, moveDocument, toDocuments } from './documents'

const file = (content: string, name = 'a.pdf', type = 'application/pdf') =>
  new File([content], name, { type })
const MEGA = 1024 * 1024

it.each([
  ['marks with and without a blank, and not their tree', '/Type/Pages /Type/Page>> /Type /Page/Parent', 2],
  ['a mark across two chunks', `${' '.repeat(MEGA - 5)}/Type/Page ${' '.repeat(MEGA)}/Type/Page `, 2],
])('counts the pages of a PDF: %s', async (_what, content, expected) => {
  expect(await countPages(file(content))).toBe(expected)
})

it('has the PDF renderer count where the marks are packed away, and one page where that fails too', async () => {
  const count = vi
    .spyOn(reader, 'countPdfPages')
    .mockResolvedValueOnce(30)
    .mockRejectedValueOnce(new Error('damaged'))
  const packed = file('packed')
  expect(await countTotalPages([packed, file('x', 'a.png', 'image/png')])).toBe(31)
  expect(await countPages(packed)).toBe(1)
  expect(count).toHaveBeenCalledTimes(2)
})

it('wraps a note at its blanks, and leaves a word that is too long whole', () => {
  const measure = (text: string) => text.length * 100
  expect(wrapWords('one two three incomprehensible', measure)).toEqual([
    'one two',
    'three',
    'incomprehensible',
  ])
})

it('tells the same file twice from two files of one name, and moves none out of the list', () => {
  const documents = toDocuments([file('one'), file('one'), file('other one')])
  const keys = documents.map(({ key }) => key)
  expect([...findDuplicates(documents)]).toEqual([keys[1]])
  expect(moveDocument(documents, 2, 0)?.map(({ key }) => key)).toEqual([keys[2], keys[0], keys[1]])
  expect(moveDocument(documents, 0, -1)).toBeUndefined()
})
