/*
 * Shows the state of a placed call and speaks it to screen readers. The mode and the failure flag
 * select a title and perhaps some advice, which are both displayed and joined into one
 * announcement. When the flag changes, the text, the urgency and the focus change with it.
 */
import { useEffect, useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { announce } from '@/core/announcements/announcer'
import { formatPhoneNumber } from '@/core/formats/phone-numbers'
import { ClickToCallMode } from '@/core/settings/stored-settings'
import { VantriButton } from '@/ui/button/vantri-button'
import { CallingSpinner } from '../dialpad/calling-spinner'
import styles from './new-call.module.css'

export interface PlacedCall {
  number: string
  mode: ClickToCallMode
  hasFailed: boolean
}

interface NewCallProgressProps extends PlacedCall {
  onTryAgain: () => void
}

export function NewCallProgress({ number, mode, hasFailed, onTryAgain }: NewCallProgressProps) {
  const { t } = useTranslation()
  const view = useRef<HTMLDivElement>(null)
  const phoneNumber = formatPhoneNumber(number)
  const isDeskPhone = mode === ClickToCallMode.CLICK_TO_CALL
  // A web phone call that hasn't failed has a title alone, which leaves `advice` undefined and its
  // paragraph out.
  const [title, advice] = hasFailed
    ? [t('newCallModal.failedToEstablishCallTo', { phoneNumber }), t('newCallModal.checkInternetConnection')]
    : isDeskPhone
      ? [
          t('newCallModal.attemptingToEstablishCallTo', { phoneNumber }),
          t('newCallModal.answerHandsetWhenItRings'),
        ]
      : [t('newCallModal.establishingCallTo', { phoneNumber })]
  // Dropping the missing advice avoids a trailing space after the title.
  const announcement = [title, advice].filter(Boolean).join(' ')
  // A failure may interrupt what the screen reader is saying, while progress waits for its turn.
  useEffect(() => announce(announcement, hasFailed ? 'assertive' : 'polite'), [announcement, hasFailed])
  // The focused element was removed by the change of view.
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs again when the button appears
  useEffect(() => (view.current?.querySelector('button') ?? view.current)?.focus(), [hasFailed])
  // The negative tabIndex lets a script focus the container without adding it to the Tab order. It
  // receives the focus while there is no button to take it.
  return (
    <div ref={view} tabIndex={-1} className={styles.progress}>
      <p className={styles.title}>{title}</p>
      {advice && <p>{advice}</p>}
      {hasFailed && <VantriButton onClick={onTryAgain}>{t('newCallModal.tryAgain')}</VantriButton>}
      {!isDeskPhone && <CallingSpinner size={160} />}
    </div>
  )
}
