import { memo, type ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import type { TextMessage } from '@/core/service/messaging'
import { formatTimeOfDay } from '@/core/texts/moments'
import { MessageFileView } from './message-file'
import styles from './message-row.module.css'
import { MessageTextBubble } from './message-text'

interface MessageRowLayoutProps {
  isOutbound: boolean
  /** The name of the colleague who wrote the message, if known. */
  senderName: string
  /** The name of the sender for screen readers. */
  senderLabel: string
  moment: string
  /** Whether the sender and the time are shown above the message. */
  isFirst: boolean
  children: ReactNode
}

export function MessageRowLayout({
  isOutbound,
  senderName,
  senderLabel,
  moment,
  isFirst,
  children,
}: MessageRowLayoutProps) {
  const { t } = useTranslation()
  const time = formatTimeOfDay(moment)
  return (
    <li className={styles.row} data-outbound={isOutbound || undefined}>
      <span className="visually-hidden">
        {t('a11y.messages.messageMeta', { replace: { sender: senderLabel, time } })}
      </span>
      {isFirst && (
        <span className={styles.meta} aria-hidden>
          {isOutbound && <strong>{senderName}</strong>} {time}
        </span>
      )}
      {children}
    </li>
  )
}

interface DeliveredMessageRowProps extends Omit<MessageRowLayoutProps, 'children' | 'isOutbound' | 'moment'> {
  message: TextMessage
  renewAddress: (messageId: number, fileIndex: number) => Promise<string | undefined>
}

/** Memoized, since a thread may contain thousands of messages. */
export const DeliveredMessageRow = memo(function DeliveredMessageRow({
  message,
  renewAddress,
  ...row
}: DeliveredMessageRowProps) {
  const isOutbound = message.direction === 'outbound'
  return (
    <MessageRowLayout {...row} isOutbound={isOutbound} moment={message.created_at}>
      {message.body && <MessageTextBubble body={message.body} isOutbound={isOutbound} />}
      {message.files?.map((file, index) => (
        <MessageFileView
          // biome-ignore lint/suspicious/noArrayIndexKey: a message that was sent keeps its files
          key={index}
          file={file}
          senderLabel={row.senderLabel}
          isOutbound={isOutbound}
          renewAddress={() => renewAddress(message.id, index)}
        />
      ))}
    </MessageRowLayout>
  )
})
