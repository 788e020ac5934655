import { type ReactNode, useLayoutEffect, useRef, useState } from 'react'
import { createPortal } from 'react-dom'
import { useTranslation } from 'react-i18next'
import { CenteredModal } from '@/ui/dialog/centered-modal'
import { findRecordFocusTarget } from '@/ui/list-page/open-record'
import styles from './details-frame.module.css'

interface DetailsFrameProps {
  isModal: boolean
  onClose: () => void
  /** What has the focus once the dialog has gone. */
  finalFocusEl: () => HTMLElement | null
  children: ReactNode
}

/** Beside the list, or in front of everything. The same details go from one to the other: a recording plays on. */
export function DetailsFrame({ isModal, children, ...dialogProperties }: DetailsFrameProps) {
  const { t } = useTranslation()
  const side = useRef<HTMLElement>(null)
  const [dialog, setDialog] = useState<HTMLElement | null>(null)
  const [place] = useState(() => {
    const element = document.createElement('div')
    element.className = styles.place ?? ''
    return element
  })
  useLayoutEffect(() => (dialog ?? side.current)?.append(place), [dialog, place])
  return (
    <>
      <aside ref={side} className={styles.side} aria-label={t('callDetails.title')} hidden={isModal} />
      {isModal && (
        <CenteredModal
          {...dialogProperties}
          open
          ariaLabel={t('callDetails.title')}
          initialFocusEl={() => findRecordFocusTarget(place)}
        >
          <div ref={setDialog} className={styles.dialog} />
        </CenteredModal>
      )}
      {createPortal(children, place)}
    </>
  )
}
