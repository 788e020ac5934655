import { createScannedFax } from '../local-service/documents/scanned-fax'

/** Creates a PDF that contains each page twice: the original and a later revision, as after signing. */
export function createPdfWithRevisedPages(pageCount: number): Buffer {
  const original = createScannedFax(pageCount)
  const text = original.toString('latin1')
  const trailer = /trailer\n<<(.*)>>\nstartxref\n(\d+)/.exec(text)
  const parts = [original]
  let table = ''
  for (const [page, number] of text.matchAll(/(\d+) 0 obj\n<<\/Type\/Page\/.*\nendobj\n/g)) {
    const offset = parts.reduce((sum, part) => sum + part.length, 0)
    table += `${number} 1\n${String(offset).padStart(10, '0')} 00000 n \n`
    parts.push(Buffer.from(page, 'latin1'))
  }
  const start = parts.reduce((sum, part) => sum + part.length, 0)
  const end = `xref\n${table}trailer\n<<${trailer?.[1]}/Prev ${trailer?.[2]}>>\nstartxref\n${start}\n%%EOF\n`
  return Buffer.concat([...parts, Buffer.from(end)])
}

/** Creates a PDF that no password opens: its password checksums are all zeros. */
export function createLockedPdf(): Buffer {
  const checksum = `<${'00'.repeat(32)}>`
  const encryption = `/ID[<00><00>]/Encrypt<</Filter/Standard/V 1/R 2/P -4/O${checksum}/U${checksum}>>`
  const text = createScannedFax(1).toString('latin1')
  return Buffer.from(text.replace('/Root 1 0 R', `/Root 1 0 R${encryption}`), 'latin1')
}
