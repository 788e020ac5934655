// Draws the first page of a fax, with its sender, recipient, number of pages and a note.

interface CoverPage {
  toNumber: string
  fromNumber: string
  /** The number of pages without the cover page. */
  pageCount: number
  note: string
}

const WIDTH = 816
const HEIGHT = 1056
const LEFT = 40
const RIGHT = WIDTH - LEFT
const NOTE_LEFT = 55
const NOTE_WIDTH = 706
const NOTE_FONT = '12px Helvetica'
const NOTE_LINE_HEIGHT = 20
/** Vertical space in the frame of the note: above its first line, and in total. */
const NOTE_HEADER_HEIGHT = 40
const NOTE_PADDING = 50
const MIN_FRAME_HEIGHT = 150
/** The number of lines that fit between the fields and the bottom margin. */
export const MAX_COVER_PAGE_NOTE_LINES = 35

export const COVER_PAGE_FILE_NAME = 'Cover Page.png'

export async function createCoverPageImage({
  toNumber,
  fromNumber,
  pageCount,
  note,
}: CoverPage): Promise<File> {
  const canvas = document.createElement('canvas')
  canvas.width = WIDTH
  canvas.height = HEIGHT
  const context = canvas.getContext('2d')
  if (!context) throw new Error('Could not get canvas context')
  context.fillStyle = '#fff'
  context.fillRect(0, 0, WIDTH, HEIGHT)
  context.fillStyle = '#000'
  context.textBaseline = 'top'
  const drawText = (text: string, font: string, x: number, y: number) => {
    context.font = `${font} Helvetica`
    context.fillText(text, x, y)
  }

  drawText('FAX COVER PAGE', 'bold 24px', LEFT, 40)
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
    drawText(label, 'bold 12px', LEFT, y)
    y += 20
    drawText(text, '12px', LEFT, y)
  }
  if (note) {
    y += 40
    const lines = wrapNote(note, context)
    const frameHeight = Math.max(MIN_FRAME_HEIGHT, lines.length * NOTE_LINE_HEIGHT + NOTE_PADDING)
    context.strokeRect(LEFT, y, RIGHT - LEFT, frameHeight)
    drawText('NOTES:', 'bold 12px', NOTE_LEFT, y + 15)
    y += NOTE_HEADER_HEIGHT
    context.font = NOTE_FONT
    for (const line of lines) {
      context.fillText(line, NOTE_LEFT, y)
      y += NOTE_LINE_HEIGHT
    }
  }
  const image = await new Promise<Blob | null>(resolve => canvas.toBlob(resolve, 'image/png'))
  if (!image) throw new Error('The cover page could not be drawn')
  return new File([image], COVER_PAGE_FILE_NAME, { type: 'image/png' })
}

/** Returns how many lines a note fills on the cover page. */
export function countCoverPageNoteLines(note: string): number {
  const context = document.createElement('canvas').getContext('2d')
  return context ? wrapNote(note, context).length : 0
}

function wrapNote(note: string, context: CanvasRenderingContext2D): string[] {
  context.font = NOTE_FONT
  const fits = (text: string) => context.measureText(text).width <= NOTE_WIDTH
  return note
    .trimEnd()
    .split('\n')
    .flatMap(paragraph => wrapWords(paragraph, fits))
}

/** Breaks a text into lines that fit. Words are only broken if they are longer than a line. */
export function wrapWords(text: string, fits: (text: string) => boolean): string[] {
  const lines = ['']
  for (const word of text.split(/\s+/)) {
    const line = lines.at(-1)
    const longer = line ? `${line} ${word}` : word
    if (fits(longer)) lines[lines.length - 1] = longer
    else lines.splice(line ? lines.length : -1, 1, ...breakWord(word, fits))
  }
  return lines
}

/** Breaks a word that is longer than a line, such as a web address or a text in a language without spaces. */
function breakWord(word: string, fits: (text: string) => boolean): string[] {
  if (fits(word)) return [word]
  const parts = ['']
  for (const { segment } of new Intl.Segmenter().segment(word)) {
    const longer = parts.at(-1) + segment
    if (fits(longer)) parts[parts.length - 1] = longer
    else parts.push(segment)
  }
  return parts
}
