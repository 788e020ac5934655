// Fetches and renders PDFs. Each file is fetched completely, so it can be saved and printed after its address expires.
import { GlobalWorkerOptions, getDocument, type PDFPageProxy, version } from 'pdfjs-dist/legacy/build/pdf.mjs'
import workerAddress from 'pdfjs-dist/legacy/build/pdf.worker.min.mjs?url'

GlobalWorkerOptions.workerSrc = workerAddress

/** Address of the fonts and decoders of the PDF library. Its worker fetches them and needs an absolute address. */
const assetsUrl = new URL(`/assets/pdf-${version}/`, document.baseURI).href

const PDF_DOCUMENT_OPTIONS = {
  isOffscreenCanvasSupported: true,
  isEvalSupported: false,
  cMapUrl: `${assetsUrl}cmaps/`,
  iccUrl: `${assetsUrl}iccs/`,
  standardFontDataUrl: `${assetsUrl}standard_fonts/`,
  wasmUrl: `${assetsUrl}wasm/`,
}

interface PageAppearance {
  /** In CSS pixels. By default, it is the width that the file defines. */
  width: number | undefined
  /** Clockwise, in degrees. */
  rotation: number
}

export interface PdfDocument {
  file: Blob
  pageCount: number
  renderPage: (number: number, appearance: PageAppearance, signal: AbortSignal) => Promise<HTMLCanvasElement>
}

export async function fetchPdfFile(address: string, signal: AbortSignal): Promise<Blob> {
  const response = await fetch(address, { credentials: 'omit', signal })
  if (!response.ok) throw new Error(`The file was refused (${response.status})`)
  return new Blob([await response.arrayBuffer()], { type: 'application/pdf' })
}

/** Opens a document, which can be used until the signal aborts. */
export async function openPdf(file: Blob, signal: AbortSignal): Promise<PdfDocument> {
  const data = await file.arrayBuffer()
  signal.throwIfAborted()
  const loadingTask = getDocument({ data, ...PDF_DOCUMENT_OPTIONS })
  signal.addEventListener('abort', () => void loadingTask.destroy(), { once: true })
  const pdf = await loadingTask.promise
  if (await isPlaceholderPage(await pdf.getPage(1))) throw new Error('The first page is damaged')
  return {
    file,
    pageCount: pdf.numPages,
    renderPage: async (number, appearance, signal) =>
      renderPage(await pdf.getPage(number), appearance, signal),
  }
}

/** Returns whether the page is an empty one, which the PDF library creates if it can't find the first page. */
async function isPlaceholderPage(page: PDFPageProxy): Promise<boolean> {
  return !page.ref && (await page.getOperatorList()).fnArray.length === 0
}

async function renderPage(
  page: PDFPageProxy,
  appearance: PageAppearance,
  signal: AbortSignal,
): Promise<HTMLCanvasElement> {
  signal.throwIfAborted()
  const rotation = (page.rotate + appearance.rotation) % 360
  const originalViewport = page.getViewport({ scale: 1, rotation })
  const width = appearance.width ?? originalViewport.width
  const viewport = page.getViewport({
    scale: (width / originalViewport.width) * window.devicePixelRatio,
    rotation,
  })
  const canvas = document.createElement('canvas')
  canvas.width = viewport.width
  canvas.height = viewport.height
  canvas.style.width = `${width}px`
  const renderTask = page.render({ canvas, viewport })
  signal.addEventListener('abort', () => renderTask.cancel(), { once: true })
  await renderTask.promise
  return canvas
}
