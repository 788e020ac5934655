import { useTranslation } from 'react-i18next'
import type { Pbx } from '@/core/service/pbxes'
import type { AgentStatus } from '@/telephony/agent-queue/call-center-agent-api'
import { StatusDot, StatusDotColor } from '@/ui/badge/status-dot'
import { FormDialog } from '@/ui/dialog/form-dialog'
import { FormField } from '@/ui/fields/form-field'
import { useRecordForm } from '@/ui/fields/record-form'
import { VantriInput } from '@/ui/fields/vantri-input'
import { Dropdown } from '@/ui/select/dropdown'
import { type CustomStatusDraft, useSaveCustomStatus } from './custom-status-changes'
import styles from './custom-statuses-section.module.css'

const NEW_STATUS: CustomStatusDraft = { name: '', description: '', availability: 'Away' }

interface CustomStatusModalProps {
  pbx: Pbx
  open: boolean
  /** The status to edit. Undefined to create a new one. */
  status: AgentStatus | undefined
  onClose: () => void
}

export function CustomStatusModal({ pbx, open, status, onClose }: CustomStatusModalProps) {
  const { t } = useTranslation()
  const saving = useSaveCustomStatus(pbx, status?.id)
  const form = useRecordForm<CustomStatusDraft>({
    saved: status ?? NEW_STATUS,
    validate: ({ name, description }) => ({
      name: name.trim() ? undefined : t('form.required'),
      description: description ? undefined : t('form.required'),
    }),
    save: (draft, changes) => saving.mutateAsync({ draft, changes }),
    onSaved: onClose,
  })
  const { values, change, getError } = form
  return (
    <FormDialog
      open={open}
      appearance="app"
      title={t(status ? 'customStatusModal.editHeader' : 'customStatusModal.NameAddrHeader')}
      form={form}
      saveLabel={t('customStatusModal.saveButton')}
      cancelLabel={t('customStatusModal.cancelButton')}
      onClose={onClose}
    >
      <FormField data-wide label={t('customStatusModal.inputLabel')} error={getError('name')}>
        <VantriInput
          placeholder={t('customStatusModal.inputPlaceholder')}
          value={values.name}
          onChange={event => change({ name: event.currentTarget.value })}
        />
      </FormField>
      <FormField data-wide label={t('customStatusModal.type')}>
        <Dropdown
          placeholder={t('customStatusModal.typePlaceholder')}
          items={[
            { value: 'Away' as const, content: renderType(StatusDotColor.Red, t('customStatusModal.away')) },
            {
              value: 'Online' as const,
              content: renderType(StatusDotColor.Blue, t('customStatusModal.online')),
            },
          ]}
          selectedValue={values.availability}
          onSelect={availability => change({ availability })}
        />
      </FormField>
      <FormField data-wide label={t('customStatusModal.description')} error={getError('description')}>
        <VantriInput
          placeholder={t('customStatusModal.descriptionPlaceholder')}
          value={values.description}
          onChange={event => change({ description: event.currentTarget.value })}
        />
      </FormField>
    </FormDialog>
  )
}

function renderType(color: StatusDotColor, name: string) {
  return (
    <span className={styles.type}>
      <StatusDot variant={color} label={name} />
    </span>
  )
}
