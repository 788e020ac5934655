import { Fragment, type ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { formatPhoneNumber } from '@/core/formats/phone-numbers'
import { useElapsedTime } from '@/core/page/elapsed-time'
import { CallStatus } from '@/core/settings/call-status'
import { Tooltip } from '@/ui/button/tooltip'
import { useCopyToClipboard } from '@/ui/copy/use-copy-to-clipboard'
import { getCallStatusText } from './call-status-text'
import styles from './in-call-header.module.css'

export interface InCallHeaderProps {
  /** One name, or several in a conference. */
  callerNames: readonly string[]
  phonenumber: string | undefined
  /** The digits that were sent during this call. */
  dtmfHistory: string
  callStartTime: Date | null | undefined
  isOnHold: boolean
  callStatus: CallStatus
  /** The call is answered, but its audio is not connected yet. */
  isAwaitingMedia?: boolean | undefined
}

/** Shows the remote parties, the status and the duration of the call. */
export function InCallHeader({
  callerNames,
  phonenumber,
  dtmfHistory,
  callStartTime,
  isOnHold,
  callStatus,
  isAwaitingMedia,
}: InCallHeaderProps) {
  const { t } = useTranslation()
  const shownStatus = isAwaitingMedia ? CallStatus.CONNECTING : callStatus
  // The number of an anonymous caller is formatted to an empty string.
  const number = phonenumber && formatPhoneNumber(phonenumber)
  return (
    <header className={styles.header}>
      {callerNames.length === 0 ? (
        <p className={styles.names}>{t('webPhone.unknownCaller')}</p>
      ) : (
        <CopyText
          className={styles.names}
          value={callerNames.join(' & ')}
          prefix={t('webPhone.copyCallerNamePrefix')}
          tooltip={t('webPhone.tooltip.copyCallerId')}
        >
          {callerNames.map((name, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: two callers may have the same name
            <Fragment key={index}>
              {index > 0 && <br />}
              {index < callerNames.length - 1 ? `${name} & ` : name}
            </Fragment>
          ))}
        </CopyText>
      )}
      <p className={styles.line}>
        {number && (
          <>
            <CopyText
              value={phonenumber}
              prefix={t('webPhone.copyPhoneNumberPrefix')}
              tooltip={t('webPhone.tooltip.copyPhoneNumber')}
            >
              {number}
            </CopyText>
            <span aria-hidden> - </span>
          </>
        )}
        {getCallStatusText(isOnHold, shownStatus, t)}
        {shownStatus === CallStatus.CONNECTED && <ElapsedTime start={callStartTime} />}
      </p>
      <p className={styles.keys}>{dtmfHistory}</p>
    </header>
  )
}

/** A separate component, so that only this text re-renders every second. */
function ElapsedTime({ start }: { start: Date | null | undefined }) {
  return <span className={styles.time}> {useElapsedTime(start)}</span>
}

interface CopyTextProps {
  value: string
  /** Describes the action for screen readers, in front of the text. */
  prefix: string
  tooltip: string
  className?: string | undefined
  children: ReactNode
}

function CopyText({ value, prefix, tooltip, className, children }: CopyTextProps) {
  const { t } = useTranslation()
  const { copyToClipboard, hasCopied } = useCopyToClipboard()
  return (
    <Tooltip
      content={hasCopied ? t('webPhone.tooltip.copied') : tooltip}
      closeOnClick={false}
      isDescription={hasCopied}
    >
      <button type="button" className={className} onClick={() => void copyToClipboard(value)}>
        <span className="visually-hidden">{prefix}</span> {children}
      </button>
    </Tooltip>
  )
}
