import { useEffect, useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { CallEventType } from '@/core/events/call-events'
import { EmitterService } from '@/core/events/event-bus'
import { announce } from '@/core/page/announcer'
import { createUserLogger } from '@/core/session/use-logger'
import { getPendingInvitation } from '@/telephony/calls/call-list'
import { useCallListeners } from '@/telephony/calls/use-calls'
import { closeFeedbackToast, isFeedbackToastShown, showFeedbackToast } from './feedback-toast'

/** Only some calls are followed by the question. */
const PROBABILITY = 0.1
const ANNOUNCE_DELAY_MS = 1_000

const logger = createUserLogger('ActiveCallsBlock')

/** Now and then, once no call is left, asks how the last one sounded. The next call takes the question away. */
export function useFeedbackPrompt(): void {
  const { t } = useTranslation()
  const pending = useRef<AbortController>(undefined)
  useEffect(() => () => pending.current?.abort(), [])
  useEffect(
    () =>
      EmitterService.subscribe({
        eventType: CallEventType.CALL_STARTED,
        callback: () => {
          pending.current?.abort()
          closeFeedbackToast()
        },
      }),
    [],
  )
  useCallListeners({
    onFinalCallEnd: () => {
      if (Math.random() >= PROBABILITY) return
      pending.current?.abort()
      pending.current = new AbortController()
      const { signal } = pending.current
      whenPageIsVisible(signal, () => {
        logger.info('call_fb_displayed')
        showFeedbackToast()
        const timer = setTimeout(() => {
          // The next caller comes first.
          if (!getPendingInvitation() && isFeedbackToastShown()) announce(t('webPhone.feedback.toast.header'))
        }, ANNOUNCE_DELAY_MS)
        signal.addEventListener('abort', () => clearTimeout(timer))
      })
    },
  })
}

/** The call may have ended in the popup, while other windows cover this one. */
function whenPageIsVisible(signal: AbortSignal, act: () => void): void {
  if (document.visibilityState === 'visible') {
    act()
    return
  }
  const retry = () => whenPageIsVisible(signal, act)
  document.addEventListener('visibilitychange', retry, { once: true, signal })
}
