/*
 * Renders the current page to a canvas in an effect and puts it into the frame by hand, outside of
 * React's control. A new page, width or rotation aborts the running render and starts another.
 */
import { useEffect, useRef, useState } from 'react'
import { PdfLoadErrorMessage } from './load-error'
import type { PdfDocument } from './pdf-document'

interface PdfPageProps {
  pdf: PdfDocument
  number: number
  width: number | undefined
  rotation: number
  label: string
}

/** Shows one page. The previous image stays until the next one has been rendered. */
export function PdfPage({ pdf, number, width, rotation, label }: PdfPageProps) {
  const frame = useRef<HTMLDivElement>(null)
  const [hasFailed, setHasFailed] = useState(false)
  useEffect(() => {
    const controller = new AbortController()
    const show = (canvas?: HTMLCanvasElement) => {
      // A render that was aborted also ends up here and must not replace the newer image or show
      // an error.
      if (controller.signal.aborted) return
      frame.current?.replaceChildren(...(canvas ? [canvas] : []))
      setHasFailed(!canvas)
    }
    // A failure calls `show` without a canvas, which empties the frame and shows the message.
    pdf.renderPage(number, { width, rotation }, controller.signal).then(show, () => show())
    return () => controller.abort()
  }, [pdf, number, width, rotation])
  return (
    <>
      <div ref={frame} role="img" aria-label={label} />
      {hasFailed && <PdfLoadErrorMessage />}
    </>
  )
}
