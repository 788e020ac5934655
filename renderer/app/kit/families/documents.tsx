/*
 * Shows the PDF viewer with a file named in the page's query string or, without one, with a
 * one-page letter that is written out as PDF source and served from a blob URL.
 */
import { useSearchParams } from 'react-router'
import { PdfViewer } from '@/ui/pdf/pdf-viewer'
import type { SamplesByComponent } from '../samples'

/**
 * The stream's Length of 59 is the exact count of characters in the BT … ET line. Change the text
 * of the letter and this number has to change too.
 */
const letter = [
  '%PDF-1.4',
  '1 0 obj <</Type/Catalog/Pages 2 0 R>> endobj',
  '2 0 obj <</Type/Pages/Count 1/Kids[3 0 R]>> endobj',
  '3 0 obj <</Type/Page/Parent 2 0 R/MediaBox[0 0 420 595]/Contents 4 0 R/Resources<</Font<</F 5 0 R>>>>>> endobj',
  '4 0 obj <</Length 59>> stream',
  'BT /F 24 Tf 40 520 Td (Your appointment is on May 9.) Tj ET',
  'endstream endobj',
  '5 0 obj <</Type/Font/Subtype/Type1/BaseFont/Helvetica>> endobj',
  'trailer <</Root 1 0 R>>',
].join('\n')
/**
 * Created once at module load, so every render passes the same address. A URL made during render
 * would differ each time and look like a new file to the viewer.
 */
const letterUrl = URL.createObjectURL(new Blob([letter], { type: 'application/pdf' }))

/** Shows the file at the address in `/kit/documents?file=…`, or a sample letter. */
function DocumentSample() {
  // get returns null for an absent parameter, and only then does the letter step in.
  const [search] = useSearchParams()
  return (
    <div style={{ width: '48rem', maxWidth: '100%', height: '40rem' }}>
      <PdfViewer file={search.get('file') ?? letterUrl} filename="letter.tif" />
    </div>
  )
}

export const samples: SamplesByComponent = {
  PdfViewer: { 'of a letter': <DocumentSample /> },
}
