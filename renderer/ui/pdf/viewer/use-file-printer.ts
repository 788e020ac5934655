import { useEffect, useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { showErrorToast } from '@/core/announcements/toasts'
import { isKeyForLetter, useKeyPress } from '@/core/keyboard/key-press'
import { Logger } from '@/core/logging/logger'

const logger = new Logger('FilePrinter')

/** The time that the browser's PDF viewer in the frame needs to render the file. */
const RENDER_DELAY_MS = 500

/** The printers on the page. The keyboard shortcut is for the last one, which may be in a dialog over the others. */
const mountedPrinters: unknown[] = []

interface FilePrinterOptions {
  /** Identifies the file in the log, so it must not contain a signature or other secrets. */
  name: string
  getFile: () => Promise<Blob>
  onPrintShortcut: () => void
  /** Called if the browser doesn't let the page print the file. */
  onPrintError: () => void
}

/**
 * Returns a function that prints a file without the page around it. The keyboard shortcut for printing does the same.
 * The file is in a hidden frame, which must exist as long as the browser's print dialog. It is therefore only removed
 * by the next print, or when the component unmounts.
 */
export function useFilePrinter({ name, getFile, onPrintShortcut, onPrintError }: FilePrinterOptions) {
  const { t } = useTranslation()
  const current = useRef<HTMLIFrameElement>(undefined)
  const isMounted = useRef(false)
  useEffect(() => {
    isMounted.current = true
    mountedPrinters.push(current)
    return () => {
      isMounted.current = false
      mountedPrinters.splice(mountedPrinters.indexOf(current), 1)
      removePrintFrame(current.current)
    }
  }, [])

  const printFrame = (frame: HTMLIFrameElement) => {
    if (!frame.isConnected) return
    try {
      if (!frame.contentWindow) throw new Error('iframe contentWindow is not accessible')
      if (!frame.contentWindow.print) throw new Error('print method is not available on iframe window')
      frame.contentWindow.print()
    } catch (error) {
      const errorMessage = error instanceof Error ? error.message : String(error)
      const errorType = isSecurityFailure(error) ? 'SecurityError (cross-origin)' : 'Other error'
      logger.warn(`Failed to print iframe content: ${errorMessage}`, { errorType, errorMessage })
      removePrintFrame(frame)
      onPrintError()
    }
  }
  const print = async () => {
    let file: Blob
    try {
      file = await getFile()
    } catch (error) {
      if (!isMounted.current) return
      console.error('Error fetching or printing the file:', error)
      showErrorToast({ message: t('filePrinter.printFailed') })
      return
    }
    if (!isMounted.current) return
    removePrintFrame(current.current)
    logger.info('Fetched file, creating iframe to print')
    const frame = document.createElement('iframe')
    frame.className = 'visually-hidden'
    frame.ariaHidden = 'true'
    frame.tabIndex = -1
    frame.src = URL.createObjectURL(file)
    frame.onload = () => {
      logger.info('iframe loaded, starting print')
      setTimeout(() => printFrame(frame), RENDER_DELAY_MS)
    }
    current.current = frame
    document.body.append(frame)
  }

  useKeyPress({
    filter: event =>
      (event.ctrlKey || event.metaKey) &&
      !event.shiftKey &&
      !event.altKey &&
      isKeyForLetter(event, 'p') &&
      mountedPrinters.at(-1) === current,
    onPress: event => {
      event.preventDefault()
      logger.info(`Print keyboard shortcut triggered for file ${name}`)
      onPrintShortcut()
      void print()
    },
  })
  return print
}

function removePrintFrame(frame: HTMLIFrameElement | undefined): void {
  if (!frame?.isConnected) return
  logger.info('Cleaning up print iframe')
  URL.revokeObjectURL(frame.src)
  frame.remove()
}

function isSecurityFailure(error: unknown): boolean {
  return (
    error instanceof DOMException &&
    (error.name === 'SecurityError' || /cross-origin|Blocked a frame/.test(error.message))
  )
}
