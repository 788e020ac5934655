import { useQuery } from '@tanstack/react-query'
import { useMemo, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { showApiErrorToast } from '@/core/announcements/api-error-toast'
import { showSuccessToast } from '@/core/announcements/toasts'
import { AppRoute } from '@/core/page/app-route'
import type { MessageGroup } from '@/core/service/messaging'
import { TextField } from '@/ui/fields/form-fields'
import { RecordSelectField } from '@/ui/fields/record-field'
import { useRecordForm } from '@/ui/fields/record-form'
import {
  applySelectionChanges,
  NO_SELECTION_CHANGES,
  type SelectionChanges,
  toggleSelectionChange,
} from '@/ui/fields/selection-changes'
import { FormPage } from '@/ui/form-page/form-page'
import { AlertBanner } from '@/ui/text/alert-banner'
import { formatTextingNumber, mergeTextingNumbers, textingNumbersWithoutGroupQuery } from '../group-numbers'
import { refetchAndUpdateMessageGroup } from '../group-queries'
import { AddMessageGroupNumberDialog } from './add-number-dialog'
import styles from './group-details.module.css'
import { SecondaryNumberTags } from './number-tags'

interface GroupValues {
  name: string
  primaryId: number | null
  /** The secondary numbers that the user added or removed. */
  selectionChanges: SelectionChanges
}

/** The form for the name and the numbers of a group. */
export function MessageGroupForm({ pbxId, group }: { pbxId: number; group: MessageGroup }) {
  const { t } = useTranslation()
  const navigate = useNavigate()
  // `openCount` is the key of the dialog, so that it starts empty each time.
  const [dialog, setDialog] = useState({ isOpen: false, openCount: 0 })
  const availableNumbers = useQuery(textingNumbersWithoutGroupQuery(pbxId))
  const numbers = useMemo(
    () => mergeTextingNumbers(availableNumbers.data ?? [], group.phone_numbers),
    [availableNumbers.data, group],
  )

  const saved = useMemo(
    (): GroupValues => ({
      name: group.name,
      primaryId: findPrimaryId(group),
      selectionChanges: NO_SELECTION_CHANGES,
    }),
    [group],
  )
  const form = useRecordForm<GroupValues>({
    saved,
    validate: ({ name, primaryId }) => ({
      name: name.trim() ? undefined : t('messaging.detail.validationErrorDescription'),
      // A group can't lose its primary number: the service would keep the stored one.
      primaryId:
        primaryId === null && saved.primaryId !== null
          ? t('messaging.createModal.primarySmsRequired')
          : undefined,
    }),
    save,
  })
  const { values, isSaving, hasChanges } = form
  const secondaryIds = getSecondaryIds(group, values)

  async function save(_values: GroupValues, changes: Partial<GroupValues>): Promise<void> {
    try {
      await refetchAndUpdateMessageGroup(pbxId, group.id, current => {
        const newValues = {
          name: current.name,
          primaryId: findPrimaryId(current),
          selectionChanges: NO_SELECTION_CHANGES,
          ...changes,
        }
        return {
          name: newValues.name.trim(),
          primary_phone_number_id: newValues.primaryId ?? undefined,
          secondary_phone_number_ids: getSecondaryIds(current, newValues),
        }
      })
      showSuccessToast({ message: t('messaging.detail.toast.updatedTitle') })
    } catch (failure) {
      showApiErrorToast(failure, {
        title: t('messaging.detail.toast.updateFailedTitle'),
        defaultDescription: t('messaging.detail.toast.updateFailedDescription'),
      })
      throw failure
    }
  }

  const selectedIds = values.primaryId === null ? secondaryIds : [values.primaryId, ...secondaryIds]
  const selectedNumbers = selectedIds.flatMap(id => numbers.find(number => number.id === id) ?? [])
  const primary = selectedNumbers.find(({ id }) => id === values.primaryId)
  const unregistered = selectedNumbers.filter(({ lacksCampaign }) => lacksCampaign)
  const toggleNumber = (id: number) =>
    form.change({
      selectionChanges: toggleSelectionChange(
        getSecondaryIds(group, { ...values, selectionChanges: NO_SELECTION_CHANGES }),
        values.selectionChanges,
        id,
      ),
    })
  return (
    <>
      <FormPage
        form={{
          ...form,
          submit: async event => {
            event?.preventDefault()
            if (hasChanges) await form.submit(event)
          },
        }}
        title={t('messaging.detail.title')}
        actions={
          <span role="status" className={styles.unsaved}>
            {hasChanges && t('messaging.detail.unsavedChanges')}
          </span>
        }
        saveLabel={t(`messaging.detail.${isSaving ? 'updating' : 'updateButton'}`)}
        canSave={hasChanges}
        backLabel={t('messaging.detail.backToList')}
        cancelLabel={t('messaging.createModal.cancel')}
        onCancel={() => navigate(AppRoute.MESSAGING_GROUPS)}
      >
        {unregistered.length > 0 && (
          <AlertBanner role="status">
            <strong>{t('messaging.detail.campaignSummaryTitle', { count: unregistered.length })}</strong>
            <br />
            {unregistered.map(({ text }) => text).join(', ')} —{' '}
            {t('messaging.detail.campaignSummaryDescription')}
          </AlertBanner>
        )}
        <TextField
          form={form}
          name="name"
          label={t('messaging.detail.groupNameLabel')}
          placeholder={t('messaging.detail.groupNamePlaceholder')}
          required
        />
        <RecordSelectField
          form={form}
          name="primaryId"
          label={t('messaging.detail.primarySmsLabel')}
          noneLabel={t('messaging.detail.primarySmsPlaceholder')}
          options={{
            ...availableNumbers,
            data:
              availableNumbers.data &&
              numbers.map(number => ({ id: number.id, label: formatTextingNumber(number) })),
          }}
          selectedLabel={primary && formatTextingNumber(primary)}
        />
        <SecondaryNumberTags
          numbers={selectedNumbers.filter(number => number !== primary)}
          isDisabled={isSaving}
          onRemove={toggleNumber}
          onAdd={() => setDialog(({ openCount }) => ({ isOpen: true, openCount: openCount + 1 }))}
        />
      </FormPage>
      <AddMessageGroupNumberDialog
        key={dialog.openCount}
        open={dialog.isOpen}
        numbers={{ ...availableNumbers, data: availableNumbers.data && numbers }}
        usedIds={selectedIds}
        onAdd={toggleNumber}
        onClose={() => setDialog({ ...dialog, isOpen: false })}
      />
    </>
  )
}

function findPrimaryId({ phone_numbers }: MessageGroup): number | null {
  return phone_numbers.find(({ is_primary_sms }) => is_primary_sms)?.id ?? null
}

/** Returns the ids of the secondary numbers. A replaced primary number leaves the group. */
function getSecondaryIds(
  group: MessageGroup,
  { primaryId, selectionChanges }: Omit<GroupValues, 'name'>,
): number[] {
  const stored = group.phone_numbers.filter(({ is_primary_sms }) => !is_primary_sms).map(({ id }) => id)
  return applySelectionChanges(stored, selectionChanges).filter(id => id !== primaryId)
}
