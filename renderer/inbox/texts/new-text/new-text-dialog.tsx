/*
 * Lets the user choose a message group, a recipient and a text or file, and hands them to
 * `sendNewText`. The number and the draft from the props fill the fields on the first render only,
 * so the parent has to mount a new dialog with another `key` to show another draft. Whether the
 * text can be sent is derived from the fields on each render. The content can leave the dialog in
 * two ways: `send` closes it and lets the sending go on without it, while leaving the message
 * input stores the content as a draft with the parent.
 */
import { useQuery } from '@tanstack/react-query'
import { useEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { MessagingAnalyticsEvent } from '@/core/analytics/messaging-events'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { ContactSourceKind } from '@/core/formats/contact-sources'
import {
  formatPhoneNumberInput,
  hasSeveralPhoneNumbers,
  isSamePhoneNumber,
  toDialableNumber,
  toE164PhoneNumber,
} from '@/core/formats/phone-numbers'
import { isTextMessageTooLong } from '@/core/formats/text'
import type { UserMessageGroup } from '@/core/service/messaging'
import { useProtectUnsavedWork } from '@/core/session/unsaved-work'
import { ContactSearchInput } from '@/people/contact-search/contact-search-input'
import { VantriButton } from '@/ui/button/vantri-button'
import { ModalDialog } from '@/ui/dialog/modal-dialog'
import type { TextMessageDraft } from '@/ui/dialog/modal-state'
import { QueryContent } from '@/ui/placeholder/query-content'
import { Dropdown } from '@/ui/select/dropdown'
import { MessageInput } from '../composer/message-input'
import { useSelectedAttachment } from '../composer/selected-attachment'
import { ownMessageGroupsQuery, refetchOwnMessageGroups } from '../message-groups'
import styles from './new-text-dialog.module.css'
import { NoMessageGroupHint } from './no-message-group-hint'
import { sendNewText } from './start-thread'

/**
 * Both limits apply to the result of `toDialableNumber`, not to the text in the field. The lower
 * one blocks sending, the upper one further input.
 */
const MIN_NUMBER_LENGTH = 10
const MAX_NUMBER_LENGTH = 16

/**
 * Used while the groups load. `isPlaceholderData` tells it apart from the empty list of a user
 * without groups.
 */
const NO_GROUPS: UserMessageGroup[] = []

/** Texts can't be sent to extensions. */
const EXCLUDED_KINDS = [ContactSourceKind.Extensions]

interface NewTextDialogProps {
  pbxId: number
  /**
   * A closed dialog that is still mounted keeps its fields, but no longer protects them as unsaved
   * work.
   */
  isOpen: boolean
  /** The phone number of the recipient. */
  number: string | undefined
  /** A text that could not be sent, or that the user left to open the settings of the snippets. */
  draft: TextMessageDraft | undefined
  onClose: () => void
  /** Called with a text that the dialog should contain when it is opened again. */
  onStoreDraft: (draft: TextMessageDraft) => void
}

/** The dialog of `NewTextModal`, which mounts a new one for each text. */
export function NewTextDialog({ pbxId, isOpen, number, draft, onClose, onStoreDraft }: NewTextDialogProps) {
  const { t } = useTranslation()
  // While the groups load, the user can already write.
  const groups = useQuery({ ...ownMessageGroupsQuery(pbxId), placeholderData: NO_GROUPS })
  // Stays undefined until the user chooses a group, unless the draft names one.
  const [groupId, setGroupId] = useState(draft?.groupId)
  // The recipient of a draft is kept as it was written, even if it is empty. Only `number` is
  // formatted.
  const [recipient, setRecipient] = useState(
    draft?.recipient ?? formatPhoneNumberInput(toDialableNumber(number ?? '')),
  )
  // Has no setter, so it keeps the recipient that the form was opened with.
  const [initialRecipient] = useState(recipient)
  const [body, setBody] = useState(draft?.body ?? '')
  const attachment = useSelectedAttachment(useState(draft?.file))
  const recipientField = useRef<HTMLInputElement>(null)
  useEffect(() => {
    if (isOpen) void refetchOwnMessageGroups(pbxId)
  }, [isOpen, pbxId])

  const { file } = attachment
  // Spaces alone don't count as content, but a file without a text does.
  const hasContent = body.trim() !== '' || file !== undefined
  useProtectUnsavedWork(isOpen && hasContent)
  // Falls back to the first group if none is chosen or the chosen one is no longer in the list.
  // Without any group it is undefined, which disables sending.
  const group = groups.data?.find(({ id }) => id === groupId) ?? groups.data?.[0]
  const callee = toDialableNumber(recipient)
  const isValidNumber = toE164PhoneNumber(callee) !== null && !hasSeveralPhoneNumbers(recipient)
  // A valid number can still be shorter than the minimum. The field is then not marked as invalid,
  // but the button stays disabled.
  const isComplete =
    isValidNumber && callee.length >= MIN_NUMBER_LENGTH && hasContent && !isTextMessageTooLong(body)
  // The callback belongs to the text for the first recipient. If the user enters another number,
  // it must not run for that one.
  const onSent = isSamePhoneNumber(callee, initialRecipient) ? draft?.onSent : undefined
  const send = () => {
    if (!group || !isComplete) return
    telemetry.track(AnalyticsNamespace.MESSAGING, MessagingAnalyticsEvent.NewThreadModalSendPressed)
    // Closes without waiting for the result. If sending fails, `sendNewText` opens the form again
    // by itself only while no modal is open.
    onClose()
    // `recipient` is kept as written in case the form opens again, while `callee` is the number
    // that the thread is created with.
    void sendNewText(pbxId, { groupId: group.id, recipient, body, file, onSent }, callee)
  }
  // The placeholder is empty too, so without the second check the hint would appear while the
  // groups load.
  const hasNoGroup = groups.data?.length === 0 && !groups.isPlaceholderData
  return (
    <ModalDialog
      open={isOpen}
      onClose={onClose}
      // A click outside must not discard a text, even a restored draft that the user hasn't changed yet.
      closeOnInteractOutside={!hasContent}
      title={t(`newThreadModal.header.${hasNoGroup ? 'noGroupFound' : 'newThread'}`)}
      initialFocusEl={() => recipientField.current}
      footer={
        <VantriButton disabled={!group || !isComplete} onClick={send}>
          {t('newThreadModal.sendButtonText')}
        </VantriButton>
      }
    >
      <QueryContent query={groups}>
        {all =>
          hasNoGroup ? (
            <NoMessageGroupHint />
          ) : (
            <div className={styles.fields}>
              <Dropdown
                aria-label={t('newThreadModal.sendFrom')}
                items={all.map(entry => ({ value: entry.id, content: formatGroup(entry) }))}
                selectedValue={group?.id}
                disabled={!group}
                onSelect={id => {
                  setGroupId(id)
                  telemetry.track(
                    AnalyticsNamespace.MESSAGING,
                    MessagingAnalyticsEvent.NewThreadModalGroupSelected,
                    { group_id: id, name: all.find(entry => entry.id === id)?.name ?? '' },
                  )
                }}
              />
              <ContactSearchInput
                value={recipient}
                onValueChange={text => {
                  // Input that is too long is ignored as a whole. If a paste gives 17 dialable
                  // characters, the field keeps its previous text.
                  if (toDialableNumber(text).length <= MAX_NUMBER_LENGTH) setRecipient(text)
                }}
                excludedKinds={EXCLUDED_KINDS}
                isInvalid={!isValidNumber}
                inputRef={recipientField}
              />
              <MessageInput
                label={t('a11y.composer.label')}
                placeholder={t('newThreadModal.placeholder')}
                minRows={4}
                text={body}
                onChange={setBody}
                attachment={attachment}
                onLeave={writtenText => {
                  // Stores the id of the group that is shown, even if the user hasn't chosen it,
                  // so that the same one is selected next time.
                  onStoreDraft({ groupId: group?.id, recipient, body: writtenText, file, onSent })
                  onClose()
                }}
              />
            </div>
          )
        }
      </QueryContent>
    </ModalDialog>
  )
}

function formatGroup({ name, phone_numbers }: UserMessageGroup): string {
  // Gives for example `Reception - (202) 555-0188`. Nothing follows the dash if no number is the
  // primary one for SMS.
  return `${name} - ${phone_numbers.find(number => number.is_primary_sms)?.number_for_display ?? ''}`
}
