import { useEffect, useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { announce } from '@/core/announcements/announcer'
import type { TextMessage } from '@/core/service/messaging'
import { announceReceivedTextToScreenReaders } from '../message-announcement'

/** Announces new messages of the open thread to screen readers, but not those that were loaded first. */
export function useMessageAnnouncements(
  messages: readonly TextMessage[] | undefined,
  contactName: string,
): void {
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
    const count = received.length
    if (count > 1) announce(t('a11y.messages.newMessages', { count, replace: { count, sender } }))
    else announceReceivedTextToScreenReaders(sender, latest.body)
  }, [messages, contactName, t])
}
