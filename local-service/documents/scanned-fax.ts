// Creates a scanned fax: a PDF with one black and white image per page, compressed as JBIG2 with the codes of fax
// machines. Each image shows a digit in large dots: the page number from 1 to 5, then 1 again.
import { createPdfFromScans } from './pdf'

const DIGITS = [
  ['-#-', '##-', '-#-', '-#-', '###'],
  ['###', '--#', '###', '#--', '###'],
  ['###', '--#', '###', '--#', '###'],
  ['#-#', '#-#', '###', '--#', '--#'],
  ['###', '#--', '###', '--#', '###'],
]

/** Width and height of a dot in pixels. The codes below are only valid for this size. */
const DOT = 192

/** Codes for the number of consecutive dots of one color. */
const RUN_CODES = {
  '-': ['', '010111', '00110111', '01101000', '011001101', '', '', '011011010'],
  '#': ['', '000011001001', '000000110100', '0000001101101'],
}
const END_CODES = { '-': '00110101', '#': '0000110111' }
const HORIZONTAL = '001'
const SAME_AS_ABOVE = '1'
const END = '000000000001000000000001'

export function createScannedFax(pageCount: number): Buffer {
  const digits = Array.from({ length: Math.ceil(pageCount / DIGITS.length) }, () => DIGITS).flat()
  return createPdfFromScans(digits.slice(0, pageCount).map(createImage))
}

/** Returns the first page, which is the same in all generated faxes, as rows of dots. `#` is black. */
export function getFirstPageDots(): string[] {
  return addMargin(DIGITS[0] ?? [])
}

function addMargin(digit: string[]): string[] {
  return ['-------', '-------', ...digit.map(row => `--${row}--`), '-------', '-------']
}

function createImage(digit: string[]) {
  const rows = addMargin(digit)
  const [width, height] = [7 * DOT, rows.length * DOT]
  const pixels = toBytes(rows.map(encodeRow).join('') + END)
  const size = encodeNumbers(width, height)
  return {
    width,
    height,
    filter: 'JBIG2Decode',
    content: Buffer.concat([
      segment(0, 48, Buffer.concat([size, encodeNumbers(0, 0), Buffer.from([0, 0, 0])])),
      segment(1, 38, Buffer.concat([size, encodeNumbers(0, 0), Buffer.from([0, 1]), pixels])),
    ]),
  }
}

/** Encodes a row of dots: the first line of pixels by its runs, and the others as equal to the one above. */
function encodeRow(row: string): string {
  const pairs = row.match(/-+#*/g) ?? []
  const first = pairs.map(pair => HORIZONTAL + encodeRun(pair, '-') + encodeRun(pair, '#')).join('')
  const changes = row.match(/-+|#+/g) ?? []
  return first + SAME_AS_ABOVE.repeat(changes.length * (DOT - 1))
}

function encodeRun(pair: string, color: '-' | '#'): string {
  return RUN_CODES[color][pair.split(color).length - 1] + END_CODES[color]
}

function segment(number: number, type: number, content: Buffer): Buffer {
  return Buffer.concat([
    encodeNumbers(number),
    Buffer.from([type, 0, 1]),
    encodeNumbers(content.length),
    content,
  ])
}

function encodeNumbers(...numbers: number[]): Buffer {
  return Buffer.concat(
    numbers.map(number => {
      const bytes = Buffer.alloc(4)
      bytes.writeUInt32BE(number)
      return bytes
    }),
  )
}

function toBytes(bits: string): Buffer {
  return Buffer.from((bits.match(/.{1,8}/g) ?? []).map(byte => Number.parseInt(byte.padEnd(8, '0'), 2)))
}
