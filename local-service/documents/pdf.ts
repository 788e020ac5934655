interface Scan {
  width: number
  height: number
  /** The name of the compression in PDF. */
  filter: string
  content: Buffer
}

const PAGE_WIDTH = 595

/** Creates a PDF with one black and white image on each page. */
export function createPdfFromScans(scans: Scan[]): Buffer {
  const pageNumbers = scans.map((_, index) => 3 + index * 3)
  const objects = [
    '<</Type/Catalog/Pages 2 0 R>>',
    `<</Type/Pages/Count ${scans.length}/Kids[${pageNumbers.map(number => `${number} 0 R`).join(' ')}]>>`,
    ...scans.flatMap(({ width, height, filter, content }, index) => {
      const number = pageNumbers[index] ?? 0
      const pageHeight = Math.round((PAGE_WIDTH * height) / width)
      const imageDictionary = `/Type/XObject/Subtype/Image/Width ${width}/Height ${height}/ColorSpace/DeviceGray/BitsPerComponent 1`
      return [
        `<</Type/Page/Parent 2 0 R/MediaBox[0 0 ${PAGE_WIDTH} ${pageHeight}]/Contents ${number + 1} 0 R/Resources<</XObject<</Scan ${number + 2} 0 R>>>>>>`,
        toStream('', Buffer.from(`${PAGE_WIDTH} 0 0 ${pageHeight} 0 0 cm /Scan Do`)),
        toStream(`${imageDictionary}/Filter/${filter}`, content),
      ]
    }),
  ]

  const parts = [Buffer.from('%PDF-1.7\n')]
  const offsets: number[] = []
  const measure = () => parts.reduce((sum, part) => sum + part.length, 0)
  for (const [index, object] of objects.entries()) {
    offsets.push(measure())
    parts.push(Buffer.from(`${index + 1} 0 obj\n`), Buffer.from(object), Buffer.from('\nendobj\n'))
  }
  const table = offsets.map(offset => `${String(offset).padStart(10, '0')} 00000 n \n`).join('')
  parts.push(
    Buffer.from(
      `xref\n0 ${objects.length + 1}\n0000000000 65535 f \n${table}trailer\n<</Size ${objects.length + 1}/Root 1 0 R>>\nstartxref\n${measure()}\n%%EOF\n`,
    ),
  )
  return Buffer.concat(parts)
}

function toStream(dictionary: string, content: Buffer): Buffer {
  return Buffer.concat([
    Buffer.from(`<<${dictionary}/Length ${content.length}>>\nstream\n`),
    content,
    Buffer.from('\nendstream'),
  ])
}
