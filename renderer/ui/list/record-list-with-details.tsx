// A list of records, with the details of the selected one in a panel beside it.
import { X } from 'lucide-react'
import { type ReactNode, useEffect, useEffectEvent, useLayoutEffect, useRef } from 'react'
import { isPlainEscape } from '@/core/keyboard/key-target'
import { IconButton, IconButtonVariant } from '@/ui/button/icon-button'
import styles from './record-list-with-details.module.css'

interface RecordListWithDetailsProps {
  list: ReactNode
  /** The details of the selected record. They need a different `key` for each record. */
  details: ReactNode
  selectedId: number | undefined
  detailsLabel: string
  closeLabel: string
  onClose: () => void
}

/** On a narrow page, the panel with the details covers the list. */
export function RecordListWithDetails({
  list,
  details,
  selectedId,
  detailsLabel,
  closeLabel,
  onClose,
}: RecordListWithDetailsProps) {
  const page = useRef<HTMLDivElement>(null)
  const panel = useRef<HTMLElement>(null)
  const selectedRow = useRef<HTMLElement>(null)
  const isOpen = selectedId !== undefined

  // The focus moves to the panel when a record is selected, and back to its row when the panel closes.
  useLayoutEffect(() => {
    if (selectedId !== undefined) {
      selectedRow.current = findSelectedControl(page.current)
      if (page.current?.contains(document.activeElement)) panel.current?.focus()
    } else if (document.activeElement === document.body) selectedRow.current?.focus()
  }, [selectedId])
  const close = () => {
    // The list may have loaded after the details, so the row is looked up again.
    selectedRow.current = findSelectedControl(page.current) ?? page.current?.querySelector('input') ?? null
    onClose()
  }

  const closeByKey = useEffectEvent((event: KeyboardEvent) => {
    if (!isPlainEscape(event, panel.current)) return
    event.preventDefault()
    close()
  })
  useEffect(() => {
    if (!isOpen) return
    const handleKeyDown = (event: KeyboardEvent) => closeByKey(event)
    // Captured, so that Escape doesn't close a dialog around the page first.
    window.addEventListener('keydown', handleKeyDown, { capture: true })
    return () => window.removeEventListener('keydown', handleKeyDown, { capture: true })
  }, [isOpen])

  return (
    <div ref={page} className={styles.page}>
      <div className={styles.list}>{list}</div>
      {isOpen && (
        <section
          ref={panel}
          tabIndex={-1}
          aria-label={detailsLabel}
          className={styles.panel}
          data-record-details
        >
          <IconButton
            className={styles.close}
            actionIcon={X}
            variant={IconButtonVariant.Default_100}
            size="sm"
            tooltipText={closeLabel}
            tooltipPlacement="right"
            onClick={close}
          />
          {details}
        </section>
      )}
    </div>
  )
}

/** Returns the panel to focus after a dialog has opened a record. The panel may cover the button of that dialog. */
export function findRecordDetailsPanel(): HTMLElement | null {
  return document.querySelector<HTMLElement>('[data-record-details]')
}

function findSelectedControl(page: Element | null): HTMLElement | null {
  return page?.querySelector<HTMLElement>('[aria-current=true]') ?? null
}
