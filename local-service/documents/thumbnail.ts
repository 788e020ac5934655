// Creates a thumbnail (PNG) of the first page of a scanned fax.
import { crc32, deflateSync } from 'node:zlib'
import { getFirstPageDots } from './scanned-fax'

const DOT = 12

export function createFaxThumbnail(): Buffer {
  const rows = getFirstPageDots()
  const width = (rows[0]?.length ?? 0) * DOT
  const header = Buffer.alloc(13)
  header.writeUInt32BE(width, 0)
  header.writeUInt32BE(rows.length * DOT, 4)
  header[8] = 8 // bits per pixel; the zeros in the rest of the header select grayscale
  const pixels = rows.flatMap(row => {
    const line = Buffer.from([0, ...[...row].flatMap(dot => Array(DOT).fill(dot === '#' ? 0 : 255))])
    return Array<Buffer>(DOT).fill(line)
  })
  return Buffer.concat([
    Buffer.from('\x89PNG\r\n\x1a\n', 'latin1'),
    chunk('IHDR', header),
    chunk('IDAT', deflateSync(Buffer.concat(pixels))),
    chunk('IEND', Buffer.alloc(0)),
  ])
}

function chunk(type: string, content: Buffer): Buffer {
  const typeAndContent = Buffer.concat([Buffer.from(type), content])
  const lengthAndChecksum = Buffer.alloc(8)
  lengthAndChecksum.writeUInt32BE(content.length, 0)
  lengthAndChecksum.writeUInt32BE(crc32(typeAndContent), 4)
  return Buffer.concat([lengthAndChecksum.subarray(0, 4), typeAndContent, lengthAndChecksum.subarray(4)])
}
