import { useQuery } from '@tanstack/react-query'
import { useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { MessagingAnalyticsEvent } from '@/core/analytics/messaging-events'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { showErrorToast } from '@/core/announcements/toasts'
import { formatNationalPhoneNumber, toDialableNumber } from '@/core/formats/phone-numbers'
import type { MessageThread } from '@/core/service/messaging'
import { BlockNumberToggleButton } from '@/people/quick-actions/block-number-toggle-button'
import { QuickActionButton } from '@/people/quick-actions/quick-action-button'
import { setModalState } from '@/ui/dialog/modal-state'
import { DetailHeader } from '@/ui/list/detail-header'
import { DetailTitle } from '@/ui/list/detail-title'
import { ownMessageGroupsQuery } from '../message-groups'
import { getThreadName } from '../thread-name'
import { useRenameThread } from '../thread-queries'
import { ThreadNameForm } from './thread-name-form'

const MIN_DIGITS = 10

interface ThreadHeaderProps {
  pbxId: number
  thread: MessageThread
}

/** Shows the contact and the message group of a thread, with actions for the number. */
export function ThreadHeader({ pbxId, thread }: ThreadHeaderProps) {
  const { t } = useTranslation()
  const [isEditing, setIsEditing] = useState(false)
  const { mutate: rename } = useRenameThread(pbxId, thread.id)
  const { data: groups } = useQuery(ownMessageGroupsQuery(pbxId))
  const group = groups?.find(({ id }) => id === thread.message_group_id)
  const editButton = useRef<HTMLButtonElement>(null)
  const number = thread.external_phone_number
  const closeForm = () => {
    editButton.current?.focus()
    setIsEditing(false)
  }
  const submit = (name: string) => {
    closeForm()
    if (name) rename(name)
    telemetry.track(AnalyticsNamespace.MESSAGING, MessagingAnalyticsEvent.ThreadRenameRequest)
  }
  const call = () => {
    const callee = toDialableNumber(number)
    if (callee.replace(/\D/g, '').length < MIN_DIGITS) {
      showErrorToast({ message: t('messagingPage.errorToastMessage') })
      return
    }
    telemetry.track(AnalyticsNamespace.MESSAGING, MessagingAnalyticsEvent.QuickActionCall)
    setModalState('callModal', { open: true, callee })
  }
  return (
    <DetailHeader
      actions={
        <>
          <QuickActionButton ref={editButton} action="edit" onClick={() => setIsEditing(true)} />
          {number && <QuickActionButton action="newCall" onClick={call} />}
          <BlockNumberToggleButton number={number} />
        </>
      }
    >
      {isEditing ? (
        <ThreadNameForm name={thread.name || number} onSubmit={submit} onCancel={closeForm} />
      ) : (
        <DetailTitle title={getThreadName(thread)}>
          {group ? (
            <>
              {t('messagingPage.subheadingText', { phoneNumber: number })} <strong>{group.name}</strong>
            </>
          ) : (
            formatNationalPhoneNumber(number)
          )}
        </DetailTitle>
      )}
    </DetailHeader>
  )
}
