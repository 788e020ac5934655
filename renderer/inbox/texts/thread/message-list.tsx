import { type ComponentProps, useEffect, useEffectEvent, useMemo, useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { useCurrentDateAndZone } from '@/core/page/today'
import type { TextMessage } from '@/core/service/messaging'
import { useUserSession } from '@/core/session/use-user-session'
import { dateFormatter } from '@/core/texts/date-label'
import type { getInfiniteListProps } from '@/ui/list/infinite-list-props'
import { MoreRowsStatus } from '@/ui/list/more-rows-status'
import type { UnsentText } from '../unsent-texts'
import { groupMessagesByDay } from './group-messages-by-day'
import styles from './message-list.module.css'
import { DeliveredMessageRow, MessageRowLayout } from './message-row'
import { UnsentMessageBubble } from './unsent-message'
import { useScrollAnchorForNewMessages } from './use-scroll-anchor-for-new-messages'

/** Older messages are loaded at this distance from the top. */
const LOAD_DISTANCE_PX = 100

interface MessageListProps
  extends Pick<ComponentProps<typeof UnsentMessageBubble>, 'onRetry' | 'onDiscard'>,
    Pick<ComponentProps<typeof DeliveredMessageRow>, 'renewAddress'> {
  /** The newest message first. */
  messages: readonly TextMessage[]
  unsent: readonly UnsentText[]
  contactName: string
  /** Loads older messages, which are shown above the others. */
  infiniteListProps: ReturnType<typeof getInfiniteListProps>
}

export function MessageList({
  messages,
  unsent,
  contactName,
  infiniteListProps,
  onRetry,
  onDiscard,
  renewAddress,
}: MessageListProps) {
  const { t } = useTranslation()
  const ownId = useUserSession(session => Number(session.sessionUser?.id))
  const users = useUserSession(session => session.pbxUsers)
  const names = useMemo(() => new Map(users?.map(({ id, full_name }) => [id, full_name])), [users])
  // Headings such as "Today" change at midnight.
  useCurrentDateAndZone()
  const days = useMemo(() => {
    const sentEntries = messages.map(message => ({
      message,
      sender: message.sender_user_id ?? message.direction,
      created_at: message.created_at,
    }))
    const unsentEntries = unsent.map(text => ({ text, sender: ownId, created_at: text.created_at }))
    return groupMessagesByDay<(typeof sentEntries)[number] | (typeof unsentEntries)[number]>(
      [...unsentEntries, ...sentEntries].toReversed(),
    )
  }, [messages, unsent, ownId])

  const getSenderNames = (sender: unknown) => {
    const senderName = typeof sender === 'number' ? (names.get(sender) ?? '') : ''
    if (sender === ownId) return { senderName, senderLabel: t('a11y.messages.senderYou') }
    if (sender === 'inbound')
      return { senderName, senderLabel: contactName || t('a11y.messages.senderContact') }
    return { senderName, senderLabel: senderName || t('a11y.messages.senderTeam') }
  }

  const scroller = useRef<HTMLDivElement>(null)
  useScrollAnchorForNewMessages(scroller)
  const loadOlderNearTop = () => {
    const box = scroller.current
    // After a failed request, only the button sends another one, not every scroll event.
    if (!box || infiniteListProps.onRetry) return
    if (box.scrollHeight - box.clientHeight + box.scrollTop < LOAD_DISTANCE_PX)
      infiniteListProps.onEndReached()
  }
  const loadOlderAfterUpdate = useEffectEvent(loadOlderNearTop)
  const count = messages.length
  // A few messages don't fill the page, so the user can't scroll up to load more.
  useEffect(() => {
    if (count > 0) loadOlderAfterUpdate()
  }, [count])
  const latest = unsent[0]?.uuid
  useEffect(() => {
    if (latest) scroller.current?.scrollTo({ top: 0 })
  }, [latest])

  return (
    <section
      ref={scroller}
      className={styles.scroller}
      aria-label={contactName}
      // biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard scrolls it
      tabIndex={0}
      onScroll={loadOlderNearTop}
    >
      <div className={styles.days}>
        <MoreRowsStatus isLoading={infiniteListProps.showLoaderFooter} onRetry={infiniteListProps.onRetry} />
        {days.map(({ start, entries }) => (
          <section key={getDayKey(start, entries[0]?.entry)}>
            <h3 className={styles.day}>{dateFormatter(start)}</h3>
            <ol className={styles.messages}>
              {entries.map(({ entry, isFirst }) =>
                'message' in entry ? (
                  <DeliveredMessageRow
                    key={entry.message.id}
                    {...getSenderNames(entry.sender)}
                    {...{ isFirst, renewAddress }}
                    message={entry.message}
                  />
                ) : (
                  <MessageRowLayout
                    key={entry.text.uuid}
                    {...getSenderNames(entry.sender)}
                    isOutbound
                    isFirst={isFirst}
                    moment={entry.created_at}
                  >
                    <UnsentMessageBubble text={entry.text} {...{ onRetry, onDiscard }} />
                  </MessageRowLayout>
                ),
              )}
            </ol>
          </section>
        ))}
      </div>
    </section>
  )
}

/** Unsent texts are always shown last, whatever their date, so the same day may appear twice. */
function getDayKey(start: number, first: object | undefined): string {
  return `${start} ${first && 'text' in first}`
}
