import { useQuery } from '@tanstack/react-query'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { getChangedFields } from '@/core/formats/deep-equal'
import { changeRecord } from '@/core/records/changes'
import {
  ExtensionType,
  type SharedVoicemailRequestBody,
  toNumericFlag,
} from '@/core/service/extension-records'
import type { ExtensionDetailsOf } from '@/core/service/extensions'
import { getApiFamilies } from '@/core/session/use-api'
import { systemSettingsQuery } from '@/core/settings/system-settings'
import { DetailSection } from '@/ui/card/detail-section'
import { SwitchField } from '@/ui/fields/form-fields'
import { NO_SELECTION_CHANGES, type SelectionChanges } from '@/ui/fields/selection-changes'
import { BasicExtensionFields } from './basic-fields'
import {
  type BasicExtensionFormValues,
  toBasicExtensionBody,
  toBasicExtensionFormValues,
} from './basic-values'
import { isEmailList } from './email-list'
import { ExtensionFormLayout } from './extension-form-layout'
import { getExtensionFormDefinition } from './form-definitions'
import {
  toStoredVoicemailEmails,
  toVoicemailFieldValues,
  toVoicemailGreetingId,
  type VoicemailFieldValues,
} from './mailbox/voicemail-field-values'
import {
  BasicVoicemailFields,
  VoicemailGreetingFields,
  VoicemailNotificationFields,
} from './mailbox/voicemail-fields'
import { createRandomPin } from './random-pin'
import { saveUserGroupsOfExtension } from './save-user-groups'
import { useDefaultUserGroupIds } from './use-default-groups'
import { useExtensionForm } from './use-extension-form'
import { useProposedExtensionNumber } from './use-proposed-number'
import { ExtensionUserGroupsSection } from './user-groups-section'

const KIND = getExtensionFormDefinition('shared-voicemail')
const PASSWORD = /^\d{4,20}$/

interface SharedVoicemailFormProps {
  pbxId: number
  /** The stored voicemail box, or `undefined` for a new one. */
  extension: ExtensionDetailsOf<typeof ExtensionType.SharedVoicemail> | undefined
}

export function SharedVoicemailForm({ pbxId, extension }: SharedVoicemailFormProps) {
  const { t } = useTranslation()
  const settings = useQuery(systemSettingsQuery(pbxId))
  const timeZone = settings.data?.default_time_zone
  const number = useProposedExtensionNumber(pbxId, KIND, !extension)
  const name = t(KIND.label)
  const [pin] = useState(createRandomPin)
  const defaultGroupIds = useDefaultUserGroupIds(pbxId, !extension)
  const notice = t('extensions.edit.reviewRequiredFields')
  const form = useExtensionForm({
    pbxId,
    kind: KIND,
    extension,
    toFormValues: stored => toValues(stored, { name, number, timeZone, pin }),
    check: values => [
      !PASSWORD.test(values.voicemail_password) && {
        field: 'voicemail_password',
        text: t('extensions.edit.shared.passwordDigits'),
        notice,
      },
      values.send_email_notifications &&
        !values.message_email_address && { field: 'message_email_address', text: t('form.required'), notice },
      values.send_email_notifications &&
        !isEmailList(values.message_email_address) && {
          field: 'message_email_address',
          text: t('extensions.edit.emailFormatInvalid'),
        },
    ],
    create: values => {
      const box = { ...toBody(values, undefined), type: ExtensionType.SharedVoicemail }
      return changeRecord('extension', getApiFamilies().extensions.createSharedVoicemailBox(pbxId, box))
    },
    update: async (id, values, { current, storedValues, isJustCreated }) => {
      const changes = getChangedFields(
        storedValues ? toBody(storedValues, current) : {},
        toBody(values, current),
      )
      // The request that created the box already contained the changes.
      const stored = isJustCreated
        ? {}
        : await changeRecord('extension', getApiFamilies().extensions.updateExtension(id, changes))
      const groups = {
        stored: current?.user_group_ids,
        defaultGroupIds,
        selectionChanges: values.user_group_ids,
      }
      return { ...stored, ...(await saveUserGroupsOfExtension(pbxId, id, groups)) }
    },
  })
  return (
    <ExtensionFormLayout
      kind={KIND}
      extension={extension}
      form={form}
      saveLabel={t(`extensions.edit.sharedVoicemail.${extension ? 'updateButton' : 'createButton'}`)}
    >
      <DetailSection title={t('extensions.edit.shared.generalOptions')}>
        <BasicExtensionFields form={form} />
        <BasicVoicemailFields form={form} />
        <SwitchField
          form={form}
          name="play_voicemail_instructions"
          label={t('extensions.edit.shared.playVoicemailInstructions')}
        />
      </DetailSection>
      <DetailSection title={t('extensions.edit.shared.notificationOptions')}>
        <VoicemailNotificationFields form={form} />
      </DetailSection>
      <DetailSection title={t('extensions.edit.shared.outgoingMessage')}>
        <VoicemailGreetingFields form={form} pbxId={pbxId} />
      </DetailSection>
      <ExtensionUserGroupsSection
        form={form}
        stored={extension?.user_group_ids ?? defaultGroupIds}
        pbxId={pbxId}
        description={t('extensions.edit.sharedVoicemail.userGroupsDescription')}
      />
    </ExtensionFormLayout>
  )
}

interface SharedVoicemailValues extends BasicExtensionFormValues, VoicemailFieldValues {
  play_voicemail_instructions: boolean
  user_group_ids: SelectionChanges
}

function toValues(
  box: SharedVoicemailFormProps['extension'],
  defaults: Parameters<typeof toBasicExtensionFormValues>[1] & Parameters<typeof toVoicemailFieldValues>[1],
): SharedVoicemailValues {
  return {
    ...toBasicExtensionFormValues(box, defaults),
    ...toVoicemailFieldValues(box, defaults),
    play_voicemail_instructions: Boolean(box?.play_voicemail_instructions ?? true),
    user_group_ids: NO_SELECTION_CHANGES,
  }
}

function toBody(
  values: SharedVoicemailValues,
  stored: SharedVoicemailFormProps['extension'],
): SharedVoicemailRequestBody {
  const notifies = values.send_email_notifications
  return {
    ...toBasicExtensionBody(values),
    voicemail_time_zone: values.voicemail_time_zone,
    voicemail_password: values.voicemail_password,
    play_voicemail_instructions: toNumericFlag(values.play_voicemail_instructions),
    send_email_notifications: toNumericFlag(notifies),
    message_email_address: toStoredVoicemailEmails(values, stored?.message_email_address),
    ...(notifies && {
      attach_voicemail_message: toNumericFlag(values.attach_voicemail_message),
      delete_message_after_send: toNumericFlag(values.delete_message_after_send),
    }),
    use_system_greetings: toNumericFlag(values.use_system_greetings),
    outgoing_message_unavailable_id: toVoicemailGreetingId(values),
  }
}
