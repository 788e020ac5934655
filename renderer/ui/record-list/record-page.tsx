// A list of records, and the details of the chosen one in a panel beside it.
import { X } from 'lucide-react'
import { type ReactNode, useEffect, useEffectEvent, useLayoutEffect, useRef } from 'react'
import { isPlainEscape } from '@/core/page/key-target'
import { IconButton, IconButtonVariant } from '../button/icon-button'
import styles from './record-page.module.css'

interface RecordPageProps {
  list: ReactNode
  /** The chosen record's; another one takes its place under another `key`. */
  details: ReactNode
  chosenId: number | undefined
  detailsLabel: string
  closeLabel: string
  onClose: () => void
}

/** Where there is no room for both, the panel covers the list. */
export function RecordPage({ list, details, chosenId, detailsLabel, closeLabel, onClose }: RecordPageProps) {
  const page = useRef<HTMLDivElement>(null)
  const panel = useRef<HTMLElement>(null)
  const chosenRow = useRef<HTMLElement>(null)
  const isOpen = chosenId !== undefined

  // Whoever chooses a row reads on in the panel, and comes back to the row.
  useLayoutEffect(() => {
    if (chosenId !== undefined) {
      chosenRow.current = findChosenRow(page.current)
      if (page.current?.contains(document.activeElement)) panel.current?.focus()
    } else if (document.activeElement === document.body) chosenRow.current?.focus()
  }, [chosenId])
  const close = () => {
    // The list may have come after the details.
    chosenRow.current = findChosenRow(page.current) ?? page.current?.querySelector('input') ?? null
    onClose()
  }

  const closeByKey = useEffectEvent((event: KeyboardEvent) => {
    if (!isPlainEscape(event, panel.current)) return
    event.preventDefault()
    close()
  })
  useEffect(() => {
    if (!isOpen) return
    const press = (event: KeyboardEvent) => closeByKey(event)
    // Before the dialog around the page takes it for its own.
    window.addEventListener('keydown', press, { capture: true })
    return () => window.removeEventListener('keydown', press, { capture: true })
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

/** Where somebody reads on after a dialog that has led to a record: its button may be covered by now. */
export function findRecordDetails(): HTMLElement | null {
  return document.querySelector<HTMLElement>('[data-record-details]')
}

function findChosenRow(page: Element | null): HTMLElement | null {
  return page?.querySelector<HTMLElement>('[aria-current=true]') ?? null
}
