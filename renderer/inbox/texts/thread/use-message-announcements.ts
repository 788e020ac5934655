import { useEffect, useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { announce } from '@/core/page/announcer'
import type { Message } from '@/core/service/messaging'

const MOST_SPOKEN = 140

/** Speaks what comes in while its thread is open, but not what stood there before. */
export function useMessageAnnouncements(messages: readonly Message[] | undefined, contactName: string): void {
  const { t } = useTranslation()
  const lastId = useRef<number>(undefined)
  useEffect(() => {
    if (!messages) return
    const before = lastId.current
    lastId.current = Math.max(before ?? 0, ...messages.map(({ id }) => id))
    if (before === undefined) return
    const received = messages.filter(({ id, direction }) => id > before && direction === 'inbound')
    const [latest] = received
    if (!latest) return
    const sender = contactName || t('a11y.messages.senderContact')
    announce(
      received.length > 1
        ? t('a11y.messages.newMessages', {
            count: received.length,
            replace: { count: received.length, sender },
          })
        : t('a11y.messages.newMessage', {
            replace: { sender, body: shorten(latest.body?.trim() ?? '') || t('a11y.messages.attachment') },
          }),
    )
  }, [messages, contactName, t])
}

function shorten(text: string): string {
  return text.length > MOST_SPOKEN ? `${text.slice(0, MOST_SPOKEN).trimEnd()}…` : text
}
