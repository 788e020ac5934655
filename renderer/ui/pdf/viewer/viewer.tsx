/*
 * Loads a PDF from a signed URL and shows one page of it, with a toolbar, arrow keys, printing and
 * downloading. The outer component settles which URL to use, and the inner one fetches and opens
 * it through `usePdf`, whose outcome decides between page, error and loading state. The toolbar,
 * the arrow keys and `pageNumber` all change the same `page` state, from which an effect scrolls
 * to the top and informs the caller. Fetching and the open document share one signal, which aborts
 * on unmount.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { FaxAnalyticsEvent } from '@/core/analytics/fax-events'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { useKeyPress } from '@/core/keyboard/key-press'
import { openInNewTab } from '@/core/page/new-tab'
import { downloadBlobWithCorrectExtension, downloadFromUrl } from '@/core/page/save-file'
import { fileIdentity, useStableSignedUrl } from '@/core/page/signed-url'
import { LoadingState } from '../../placeholder/loading-state'
import { classNames } from '../../theme/class-names'
import { PdfLoadErrorMessage } from './load-error'
import { shouldHandlePageKey } from './page-keys'
import { fetchPdfFile, openPdf, type PdfDocument } from './pdf-document'
import { PdfPage } from './pdf-page'
import { PdfDownloadButton, PdfToolbar } from './pdf-toolbar'
import { useFilePrinter } from './use-file-printer'
import { usePdfPageWidth } from './use-fitted-width'
import styles from './viewer.module.css'

interface PdfViewerProps {
  /** URL of the file. Its query is a signature and may change at any time; the rest identifies the file. */
  file: string
  /** The name of the downloaded file. */
  filename: string
  /** The page to show, counted from 1. The viewer moves to it whenever this number changes. */
  pageNumber?: number
  /**
   * Called when the file has been opened, before the first call of `onPageChange`.
   */
  onFaxPdfLoaded?: (pageCount: number) => void
  /**
   * Also called for the first page shown and for pages requested by `pageNumber`, not just when
   * the user turns the page.
   */
  onPageChange?: (pageNumber: number) => void
}

/** Keeps an open file if only the signature of its URL changes, but then retries a file that failed to load. */
export default function PdfViewerContent({ file, ...properties }: PdfViewerProps) {
  const { url, handleError } = useStableSignedUrl(file)
  // The key remounts the viewer for another URL, which resets page, rotation and error and aborts
  // the old download. `latestUrl` changes without a remount.
  return <FileViewer {...properties} key={url} url={url} latestUrl={file} onError={handleError} />
}

interface FileViewerProps extends Omit<PdfViewerProps, 'file'> {
  url: string
  latestUrl: string
  onError: () => void
}

const track = (event: FaxAnalyticsEvent) => telemetry.track(AnalyticsNamespace.FAXING, event)

function FileViewer({
  url,
  latestUrl,
  filename,
  pageNumber,
  onFaxPdfLoaded,
  onPageChange,
  onError,
}: FileViewerProps) {
  const { t } = useTranslation()
  const panel = useRef<HTMLDivElement>(null)
  const area = useRef<HTMLDivElement>(null)
  const width = usePdfPageWidth(area)
  const { file, pdf, hasFailed, waitForFile } = usePdf(url, { onOpen: onFaxPdfLoaded, onError })
  const pages = pdf?.pageCount ?? 0
  const [page, setPage] = useState(1)
  // The last `pageNumber` that was applied. Without it, each render would undo the page turns of
  // the user.
  const [requestedPage, setRequestedPage] = useState<number>()
  const [rotation, setRotation] = useState(0)

  // Waits for the page count, which is needed to limit the number: of 5 pages, 9 becomes 5 and 0
  // becomes 1. Setting the state while rendering avoids showing the old page first, and
  // `requestedPage` ends the repetition.
  if (pages > 0 && pageNumber !== undefined && pageNumber !== requestedPage) {
    setRequestedPage(pageNumber)
    setPage(Math.min(Math.max(pageNumber, 1), pages))
  }
  const scrollToTop = () => {
    if (area.current) Object.assign(area.current, { scrollTop: 0, scrollLeft: 0 })
  }
  // An effect event sees the current `onPageChange` without being a dependency, so a new callback
  // doesn't scroll the page or report it again.
  const handlePageShown = useEffectEvent((number: number) => {
    scrollToTop()
    onPageChange?.(number)
  })
  useEffect(() => {
    if (pages > 0) handlePageShown(page)
  }, [pages, page])

  // Ignores a target outside the document instead of limiting it, so the left arrow on page 1 has
  // no effect.
  const movePage = (delta: number) => {
    const target = page + delta
    if (target >= 1 && target <= pages) setPage(target)
  }
  useKeyPress({
    filter: event =>
      pages > 1 && /^Arrow(Left|Right)$/.test(event.key) && shouldHandlePageKey(event, panel.current),
    onPress: event => {
      // Keeps the arrow key from also scrolling the area sideways.
      event.preventDefault()
      movePage(event.key === 'ArrowLeft' ? -1 : 1)
    },
  })

  const print = useFilePrinter({
    name: fileIdentity(url),
    getFile: waitForFile,
    // The toolbar tracks its own print button, so the shortcut has to be tracked here.
    onPrintShortcut: () => track(FaxAnalyticsEvent.PreviewPrint),
    // If the browser refuses to print the frame, the file opens in a tab, where the user can print
    // it.
    onPrintError: () => {
      track(FaxAnalyticsEvent.PreviewPrintFallback)
      openFile()
    },
  })
  const openFile = () => {
    // The URL is never revoked: the tab needs it while it is open, and the app can't know how long that is.
    if (file) openInNewTab(URL.createObjectURL(file))
  }
  const download = async () => {
    track(FaxAnalyticsEvent.PreviewDownloaded)
    // A fetched file is saved from memory, even if it couldn't be opened. Otherwise it is
    // downloaded by the latest URL, as the signature in `url` may have expired.
    if (file) await downloadBlobWithCorrectExtension(file, filename)
    else if (!(await downloadFromUrl(latestUrl, filename))) track(FaxAnalyticsEvent.PreviewDownloadFailed)
  }
  return (
    <div ref={panel} className={styles.panel}>
      <div className={styles.strip}>
        {pdf && (
          <PdfToolbar
            pages={pages}
            pageNumber={page}
            onPageNumberChanged={movePage}
            onPrint={() => {
              track(FaxAnalyticsEvent.PreviewPrint)
              void print()
            }}
            onDownload={download}
            onOpenInTab={() => {
              track(FaxAnalyticsEvent.PreviewOpenedInTab)
              openFile()
            }}
            onRotate={() => {
              // Quarter turns clockwise: after 270 degrees comes 0.
              setRotation((rotation + 90) % 360)
              scrollToTop()
            }}
          />
        )}
        {hasFailed && <PdfDownloadButton onClick={download} />}
      </div>
      {/* The class `ph-no-capture` keeps faxes out of the screen recordings of product analytics. */}
      {/** biome-ignore lint/a11y/noNoninteractiveTabindex: the focus allows scrolling by keyboard */}
      <div ref={area} tabIndex={0} className={classNames(styles.area, 'ph-no-capture')}>
        {pdf && (
          <PdfPage
            pdf={pdf}
            number={page}
            width={width}
            rotation={rotation}
            label={t('pdfToolbar.pageStatus', { pageNumber: page, pages })}
          />
        )}
        {hasFailed && <PdfLoadErrorMessage />}
        {!pdf && !hasFailed && <LoadingState title="" ariaLabel={t('loadingSpinner.label')} />}
      </div>
    </div>
  )
}

interface PdfOptions {
  onOpen: ((pageCount: number) => void) | undefined
  onError: () => void
}

function usePdf(url: string, { onOpen, onError }: PdfOptions) {
  // Holds the promise rather than the result, so that printing can wait for a file that is still
  // loading.
  const pendingPdf = useRef<Promise<PdfDocument>>(undefined)
  const [file, setFile] = useState<Blob>()
  const [pdf, setPdf] = useState<PdfDocument>()
  const [hasFailed, setHasFailed] = useState(false)
  const open = useEffectEvent((opened: PdfDocument) => {
    setPdf(opened)
    onOpen?.(opened.pageCount)
  })
  const handleError = useEffectEvent(() => {
    track(FaxAnalyticsEvent.PreviewLoadFailed)
    setHasFailed(true)
    // Lets the next signature through as a new URL, which is how a failed file gets another
    // attempt.
    onError()
  })
  useEffect(() => {
    const controller = new AbortController()
    const openFile = async () => {
      const fetched = await fetchPdfFile(url, controller.signal)
      // Set before the file is opened, so that it can be downloaded even if the opening fails.
      if (!controller.signal.aborted) setFile(fetched)
      return openPdf(fetched, controller.signal)
    }
    pendingPdf.current = openFile()
    // After an abort, neither outcome may change the state or reach the caller: a cancelled
    // download is no load error.
    pendingPdf.current.then(
      opened => controller.signal.aborted || open(opened),
      () => controller.signal.aborted || handleError(),
    )
    // Cancels the fetch or closes the open document, depending on how far the loading has come.
    return () => controller.abort()
  }, [url])

  /** Resolves to the file once it is open. Rejects if it can't be opened. */
  const waitForFile = async () => {
    if (!pendingPdf.current) throw new Error('No file is open.')
    return (await pendingPdf.current).file
  }
  return { file, pdf, hasFailed, waitForFile }
}
