/*
 * Shows and closes a toast that asks for a rating of the call's sound, and logs the answer. One
 * fixed ID lets the exported functions address the same toast. Thumbs up replaces the buttons with
 * thanks and closes after a delay, thumbs down leads to the reasons dialog, and the X just
 * dismisses. All three go through `close`, which hands the focus back if it was inside the toast.
 */
import { ThumbsDown, ThumbsUp, X } from 'lucide-react'
import { type FocusEvent, useEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { bottomStartToaster, type ToastDisplayOptions } from '@/core/announcements/toasts'
import { createUserLogger } from '@/core/session/use-logger'
import { IconButton, IconButtonVariant } from '@/ui/button/icon-button'
import { setModalState } from '@/ui/dialog/modal-state'
import styles from './feedback-toast.module.css'

const TOAST_ID = 'feedback-toast'
const DISPLAY_MS = 15_000
const THANKS_DISPLAY_MS = 2_000

const logger = createUserLogger('FeedbackToast')

/** Shows a toast that asks about the sound quality of the call. */
export function showFeedbackToast(): void {
  // The toaster supplies `onClose` when it renders the toast, so the component can close itself
  // without knowing the ID.
  const meta: ToastDisplayOptions = { customRender: ({ onClose }) => <FeedbackToast onClose={onClose} /> }
  bottomStartToaster.create({ id: TOAST_ID, duration: DISPLAY_MS, closable: true, meta })
}

export function closeFeedbackToast(): void {
  bottomStartToaster.dismiss(TOAST_ID)
}

export function isFeedbackToastShown(): boolean {
  return bottomStartToaster.isVisible(TOAST_ID)
}

function FeedbackToast({ onClose }: { onClose: () => void }) {
  const { t } = useTranslation()
  const [isThanked, setIsThanked] = useState(false)
  const { card, storeOrigin, hasFocus, restoreFocus } = useRestoredFocus()
  const close = () => {
    // Must be read before `onClose`: once the focused button is removed, `document.activeElement`
    // no longer points into the card. If the user is working elsewhere, the focus stays there.
    const isInside = hasFocus()
    onClose()
    if (isInside) restoreFocus()
  }
  const handleThumbsUp = () => {
    logger.info('call_fb_thumbs_up')
    // The thumb buttons disappear, so the focus moves to the toast's remaining button.
    if (hasFocus()) card.current?.querySelector('button')?.focus()
    setIsThanked(true)
  }
  // `close` is a new function on each render. The ref lets the timer below call the latest one
  // without listing it as a dependency, which would restart the countdown on each render.
  const latestClose = useRef(close)
  // Has no dependency list on purpose, so it runs after every render.
  useEffect(() => {
    latestClose.current = close
  })
  useEffect(() => {
    if (!isThanked) return
    const timer = setTimeout(() => latestClose.current(), THANKS_DISPLAY_MS)
    // Stops the countdown if the toast disappears earlier, for example through the X.
    return () => clearTimeout(timer)
  }, [isThanked])
  const dismiss = () => {
    // The X stays during the thanks, so this entry can follow `call_fb_thumbs_up`.
    logger.info('call_fb_dismiss')
    close()
  }
  const handleThumbsDown = () => {
    logger.info('call_fb_thumbs_down')
    // The toast must close first: the dialog returns the focus to the element that has it when the dialog opens.
    close()
    setModalState('feedbackModal', { open: true })
  }
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: only records where the focus came from
    <div ref={card} className={styles.card} onFocus={storeOrigin}>
      <div className={styles.header}>
        <p>{t('webPhone.feedback.toast.header')}</p>
        <IconButton
          size="xs"
          variant={IconButtonVariant.Default_100}
          actionIcon={X}
          tooltipText={t('webPhone.feedback.toast.dismiss')}
          onClick={dismiss}
        />
      </div>
      {isThanked ? (
        <p role="status">{t('webPhone.feedback.toast.thanks')}</p>
      ) : (
        <div className={styles.thumbs}>
          <IconButton
            variant={IconButtonVariant.Default_150}
            actionIcon={ThumbsUp}
            tooltipText={t('webPhone.feedback.toast.goodQuality')}
            onClick={handleThumbsUp}
          />
          <IconButton
            variant={IconButtonVariant.Default_150}
            actionIcon={ThumbsDown}
            tooltipText={t('webPhone.feedback.toast.poorQuality')}
            onClick={handleThumbsDown}
          />
        </div>
      )}
    </div>
  )
}

/** Returns the focus to its previous element when the toast closes. */
function useRestoredFocus() {
  const card = useRef<HTMLDivElement>(null)
  const origin = useRef<HTMLElement>(null)
  // Without a mounted card, nothing counts as inside.
  const isInside = (element: Element | null) => card.current?.contains(element) ?? false
  return {
    card,
    storeOrigin: ({ relatedTarget }: FocusEvent) => {
      // `relatedTarget` is the element that loses the focus. Moves between the toast's own buttons
      // are skipped, so `origin` keeps the last element outside it.
      if (relatedTarget instanceof HTMLElement && !isInside(relatedTarget)) origin.current = relatedTarget
    },
    hasFocus: () => isInside(document.activeElement),
    restoreFocus: () => {
      // The earlier element may have been removed from the page meanwhile. The page heading then
      // takes the focus, if there is one.
      const target = origin.current?.isConnected ? origin.current : document.getElementById('page-heading')
      target?.focus({ preventScroll: true })
    },
  }
}
