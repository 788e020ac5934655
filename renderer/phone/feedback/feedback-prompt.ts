import { useEffect, useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { announce } from '@/core/announcements/announcer'
import { CallStartEventType } from '@/core/events/call-start-events'
import { EmitterService } from '@/core/events/event-bus'
import { createUserLogger } from '@/core/session/use-logger'
import { getPendingInvitation } from '@/telephony/calls/call-list'
import { useSoftphoneCallListeners } from '@/telephony/calls/use-calls'
import { closeFeedbackToast, isFeedbackToastShown, showFeedbackToast } from './feedback-toast'

/** The share of calls after which the user is asked about the sound quality. */
const PROBABILITY = 0.1
const ANNOUNCE_DELAY_MS = 1_000

const logger = createUserLogger('ActiveCallsBlock')

/** After some calls, when no call is left, asks about the sound quality. The next call closes the question. */
export function useFeedbackPromptAfterCalls(): void {
  const { t } = useTranslation()
  const pending = useRef<AbortController>(undefined)
  useEffect(() => () => pending.current?.abort(), [])
  useEffect(
    () =>
      EmitterService.subscribe({
        eventType: CallStartEventType.CALL_STARTED,
        callback: () => {
          pending.current?.abort()
          closeFeedbackToast()
        },
      }),
    [],
  )
  useSoftphoneCallListeners({
    onFinalCallEnd: () => {
      if (Math.random() >= PROBABILITY) return
      pending.current?.abort()
      pending.current = new AbortController()
      const { signal } = pending.current
      whenPageIsVisible(signal, () => {
        logger.info('call_fb_displayed')
        showFeedbackToast()
        const timer = setTimeout(() => {
          // The announcement of an incoming call is more important.
          if (!getPendingInvitation() && isFeedbackToastShown()) announce(t('webPhone.feedback.toast.header'))
        }, ANNOUNCE_DELAY_MS)
        signal.addEventListener('abort', () => clearTimeout(timer))
      })
    },
  })
}

/** Calls `callback` once the page is visible. A call may end in the popup while the main window is covered. */
function whenPageIsVisible(signal: AbortSignal, callback: () => void): void {
  if (document.visibilityState === 'visible') {
    callback()
    return
  }
  const retry = () => whenPageIsVisible(signal, callback)
  document.addEventListener('visibilitychange', retry, { once: true, signal })
}
