import { type ReactNode, useCallback, useLayoutEffect, useRef, useState } from 'react'
import { createPortal } from 'react-dom'
import { useTranslation } from 'react-i18next'
import { CenteredModal } from '@/ui/dialog/centered-modal'
import { findOpenRecordHeading } from '@/ui/list/open-record'
import styles from './details-frame.module.css'

interface DetailsFrameProps {
  isModal: boolean
  onClose: () => void
  /** Returns the element that gets the focus after the dialog has closed. */
  finalFocusEl: () => HTMLElement | null
  children: ReactNode
}

/**
 * Shows the details beside the list or in a dialog. The same DOM element moves between both, so that a recording
 * keeps playing.
 */
export function CallDetailsFrame({ isModal, children, ...dialogProps }: DetailsFrameProps) {
  const { t } = useTranslation()
  const side = useRef<HTMLElement>(null)
  const [container] = useState(() => {
    const element = document.createElement('div')
    element.className = styles.container ?? ''
    return element
  })
  useLayoutEffect(() => {
    if (!isModal) side.current?.append(container)
  }, [isModal, container])
  // The dialog focuses the heading as soon as it opens, so the details must be in the dialog before.
  const moveIntoDialog = useCallback((dialog: HTMLElement | null) => dialog?.append(container), [container])
  return (
    <>
      <aside ref={side} className={styles.side} aria-label={t('callDetails.title')} hidden={isModal} />
      {isModal && (
        <CenteredModal
          {...dialogProps}
          open
          ariaLabel={t('callDetails.title')}
          initialFocusEl={() => findOpenRecordHeading(container)}
        >
          <div ref={moveIntoDialog} className={styles.dialog} />
        </CenteredModal>
      )}
      {createPortal(children, container)}
    </>
  )
}
