import { useEffect, useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { announce } from '@/core/page/announcer'
import { createUserLogger } from '@/core/session/use-logger'
import { getPendingInvitation } from '@/telephony/calls/call-list'
import { useCallMoments } from '@/telephony/calls/use-calls'
import { isFeedbackToastShown, showFeedbackToast } from './feedback-toast'

/** Nobody is asked after every call. */
const PROBABILITY = 0.1
const ANNOUNCE_DELAY_MS = 1_000

const logger = createUserLogger('ActiveCallsBlock')

/** Now and then, once no call is left, asks how the last one sounded. */
export function useFeedbackPrompt(): void {
  const { t } = useTranslation()
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  useEffect(() => () => clearTimeout(timer.current), [])
  useCallMoments({
    onFinalCallEnd: () => {
      if (Math.random() >= PROBABILITY) return
      logger.info('call_fb_displayed')
      showFeedbackToast()
      clearTimeout(timer.current)
      timer.current = setTimeout(() => {
        // The next caller comes first.
        if (!getPendingInvitation() && isFeedbackToastShown()) announce(t('webPhone.feedback.toast.header'))
      }, ANNOUNCE_DELAY_MS)
    },
  })
}
