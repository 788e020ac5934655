// The first sheet of a fax: for whom it is, from whom, and how many sheets follow.
import { countTotalPages } from './count-pages'

interface CoverPage {
  toNumber: string
  fromNumber: string
  documents: readonly File[]
  note: string
}

const WIDTH = 816
const HEIGHT = 1056
const LEFT = 40
const RIGHT = WIDTH - LEFT
const NOTE_LEFT = 55
const NOTE_WIDTH = 706

export const COVER_PAGE_NAME = 'Cover Page.png'

export async function createCoverPageImage({
  toNumber,
  fromNumber,
  documents,
  note,
}: CoverPage): Promise<File> {
  const pageCount = await countTotalPages(documents)
  const canvas = document.createElement('canvas')
  canvas.width = WIDTH
  canvas.height = HEIGHT
  const context = canvas.getContext('2d')
  if (!context) throw new Error('Could not get canvas context')
  context.fillStyle = '#fff'
  context.fillRect(0, 0, WIDTH, HEIGHT)
  context.fillStyle = '#000'
  context.textBaseline = 'top'
  const write = (text: string, font: string, x: number, y: number) => {
    context.font = `${font} Helvetica`
    context.fillText(text, x, y)
  }

  write('FAX COVER PAGE', 'bold 24px', LEFT, 40)
  const date = `Date: ${new Date().toLocaleDateString()}`
  context.font = '14px Helvetica'
  context.fillText(date, RIGHT - context.measureText(date).width, 40)
  context.fillRect(LEFT, 70, RIGHT - LEFT, 1)

  let y = 70
  const fields = [
    ['TO:', toNumber],
    ['FROM:', fromNumber],
    ['PAGES:', `${pageCount + 1} (including cover page)`],
  ] as const
  for (const [index, [label, text]] of fields.entries()) {
    y += index === 0 ? 20 : 30
    write(label, 'bold 12px', LEFT, y)
    y += 20
    write(text, '12px', LEFT, y)
  }
  if (note) {
    y += 40
    context.strokeRect(LEFT, y, RIGHT - LEFT, 150)
    y += 15
    write('NOTES:', 'bold 12px', NOTE_LEFT, y)
    y += 25
    context.font = '12px Helvetica'
    const measureWidth = (text: string) => context.measureText(text).width
    for (const line of note.split('\n').flatMap(paragraph => wrapWords(paragraph, measureWidth))) {
      context.fillText(line, NOTE_LEFT, y)
      y += 20
    }
  }
  const picture = await new Promise<Blob | null>(resolve => canvas.toBlob(resolve, 'image/png'))
  if (!picture) throw new Error('The cover page could not be drawn')
  return new File([picture], COVER_PAGE_NAME, { type: 'image/png' })
}

export function wrapWords(text: string, measureWidth: (text: string) => number): string[] {
  const lines = ['']
  for (const word of text.split(/\s+/)) {
    const line = lines.at(-1) ?? ''
    const longer = line ? `${line} ${word}` : word
    if (!line || measureWidth(longer) <= NOTE_WIDTH) lines[lines.length - 1] = longer
    else lines.push(word)
  }
  return lines
}
