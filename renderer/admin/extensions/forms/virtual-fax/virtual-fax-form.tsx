import { useMutation } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import { showApiErrorToast } from '@/core/announcements/api-error-toast'
import { showSuccessToast } from '@/core/announcements/toasts'
import { getChangedFields } from '@/core/formats/deep-equal'
import { changeRecord } from '@/core/records/changes'
import { getApiFamilies } from '@/core/session/use-api'
import { DetailSection } from '@/ui/card/detail-section'
import { TextField } from '@/ui/fields/form-fields'
import { BasicExtensionFields } from '../basic-fields'
import { isEmailList } from '../email-list'
import { ExtensionFormLayout } from '../extension-form-layout'
import { getExtensionFormDefinition } from '../form-definitions'
import { saveUserGroupsOfExtension } from '../save-user-groups'
import { useDefaultUserGroupIds } from '../use-default-groups'
import { useExtensionForm } from '../use-extension-form'
import { useProposedExtensionNumber } from '../use-proposed-number'
import { ExtensionUserGroupsSection } from '../user-groups-section'
import { toVirtualFaxBody, toVirtualFaxFormValues, type VirtualFaxDetails } from './fax-values'
import { SecureFaxSection } from './secure-fax-section'

const KIND = getExtensionFormDefinition('virtual-fax')
const MIN_PASSWORD_LENGTH = 8
const RESEND_BUTTON = 'resend'

/** The form for a fax machine. `extension` is `undefined` for a new one. */
export function VirtualFaxForm({
  pbxId,
  extension,
}: {
  pbxId: number
  extension: VirtualFaxDetails | undefined
}) {
  const { t } = useTranslation()
  const defaultGroupIds = useDefaultUserGroupIds(pbxId, !extension)
  const number = useProposedExtensionNumber(pbxId, KIND, !extension)
  const name = t(KIND.label)
  const resend = useMutation({
    mutationFn: (id: number) =>
      changeRecord('extension', getApiFamilies().extensions.resendSecureFaxLink(id)),
    onSuccess: () => showSuccessToast({ message: t('extensions.edit.virtualFax.secureFaxLinkResent') }),
    onError: failure => showApiErrorToast(failure, { title: t('extensions.edit.virtualFax.resendFailed') }),
  })
  const form = useExtensionForm({
    pbxId,
    kind: KIND,
    extension,
    toFormValues: stored => toVirtualFaxFormValues(stored, { name, number }),
    check: values => [
      values.receiving_email_destination.trim() !== '' &&
        !isEmailList(values.receiving_email_destination) && {
          field: 'receiving_email_destination',
          text: t('extensions.edit.emailFormatInvalid'),
        },
      values.allow_message_review &&
        values.secure_fax_password !== '' &&
        values.secure_fax_password.length < MIN_PASSWORD_LENGTH && {
          field: 'secure_fax_password',
          text: t('extensions.edit.virtualFax.passwordMinLength'),
        },
      values.allow_message_review &&
        values.secure_fax_password !== values.password_again && {
          field: 'password_again',
          text: t('extensions.edit.virtualFax.passwordsDoNotMatch'),
        },
    ],
    create: values => {
      const { name: enteredName, number: enteredNumber, omit_from_directory } = toVirtualFaxBody(values)
      const fax = { name: enteredName, number: enteredNumber, omit_from_directory }
      return changeRecord('extension', getApiFamilies().extensions.createVirtualFaxMachine(pbxId, fax))
    },
    update: async (id, values, { current, storedValues }) => {
      const { extensions } = getApiFamilies()
      const changes = getChangedFields(
        storedValues ? toVirtualFaxBody(storedValues) : {},
        toVirtualFaxBody(values),
      )
      const stored = await changeRecord('extension', extensions.updateExtension(id, changes))
      const groups = {
        stored: current?.user_group_ids,
        defaultGroupIds,
        selectionChanges: values.user_group_ids,
      }
      return { ...stored, ...(await saveUserGroupsOfExtension(pbxId, id, groups)) }
    },
    // The form is saved before the link is sent again, so that the link matches the visible settings.
    otherButtons: {
      [RESEND_BUTTON]: {
        onSaved: () => extension && resend.mutate(extension.id),
        errorTitle: t('extensions.edit.virtualFax.resendSaveFailed'),
      },
    },
  })
  const canResend = extension?.has_resendable_secure_faxes && !form.values.secure_fax_password
  return (
    <ExtensionFormLayout
      kind={KIND}
      extension={extension}
      form={form}
      saveLabel={t(`extensions.edit.virtualFax.${extension ? 'updateButton' : 'createButton'}`)}
      otherSaveButtons={
        canResend
          ? [
              {
                value: RESEND_BUTTON,
                label: t(
                  `extensions.edit.virtualFax.${resend.isPending ? 'sending' : 'resendSecureFaxLink'}`,
                ),
              },
            ]
          : []
      }
    >
      <DetailSection title={t(KIND.label)}>
        <BasicExtensionFields form={form} />
      </DetailSection>
      <DetailSection title={t('extensions.edit.virtualFax.receivingOptions')}>
        <TextField
          form={form}
          name="receiving_email_destination"
          label={t('extensions.edit.virtualFax.receivingEmailDestination')}
          placeholder={t('extensions.edit.shared.emailPlaceholder')}
          inputMode="email"
        />
      </DetailSection>
      {extension && <SecureFaxSection form={form} />}
      <ExtensionUserGroupsSection
        form={form}
        stored={extension?.user_group_ids ?? defaultGroupIds}
        pbxId={pbxId}
        description={t('extensions.edit.virtualFax.userGroupsDescription')}
      />
    </ExtensionFormLayout>
  )
}
