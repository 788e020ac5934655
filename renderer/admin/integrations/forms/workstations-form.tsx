import { useMutation } from '@tanstack/react-query'
import { useCallback, useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import { showApiErrorToast } from '@/core/announcements/api-error-toast'
import { invalidateRecords } from '@/core/records/changes'
import type { WorkstationExtension } from '@/core/service/integrations'
import { DISABLED_BUTTON_ATTRIBUTES } from '@/ui/button/disabled-button'
import { FormField } from '@/ui/fields/form-field'
import { useRecordForm } from '@/ui/fields/record-form'
import { Switch } from '@/ui/fields/switch'
import { VantriInput } from '@/ui/fields/vantri-input'
import { ScrollingTable } from '@/ui/list/scrolling-table'
import { saveWorkstationAddress, setWorkstationActive } from '../integration-queries'
import { validateWorkstationAddress } from '../integration-rules'
import { IntegrationFormLayout, type IntegrationFormProps, showSaveResultToast } from './integration-form'
import styles from './workstations-form.module.css'

/** The addresses of the workstations by extension id. */
type Addresses = Record<string, string>

const NO_EXTENSIONS: WorkstationExtension[] = []

/** Sets a workstation for each extension. A call to the extension opens the caller's record on this workstation. */
export function WorkstationsForm({ pbxId, integration, title, description }: IntegrationFormProps) {
  const { t } = useTranslation()
  const { id, activation } = integration
  const extensions = integration.extensions ?? NO_EXTENSIONS
  const isActive = activation?.is_active ?? false
  const form = useRecordForm<Addresses>({
    saved: useMemo(
      () => Object.fromEntries(extensions.map(({ ext_id, remote_user }) => [ext_id, remote_user ?? ''])),
      [extensions],
    ),
    validate: values =>
      Object.fromEntries(
        Object.entries(values).map(([key, text]) => [key, validateWorkstationAddress(t, text)]),
      ),
    save: (_values, changes) => showSaveResultToast(saveAddresses(pbxId, id, changes)),
  })
  const { mutate, isPending } = useMutation({
    mutationFn: ({ ext_id, active }: WorkstationExtension) =>
      setWorkstationActive(pbxId, id, ext_id, !active),
    onError: failure => showApiErrorToast(failure, { title: t('webhooks.common.failedToSave') }),
  })

  const { values, change } = form
  const renderCells = useCallback(
    (_index: number, extension: WorkstationExtension) => {
      const { ext_id: key, ext_name: name, ext_number: number, active } = extension
      const text = values[key] ?? ''
      return (
        <>
          <td>{name}</td>
          <td>{number}</td>
          <td>
            <FormField
              label={
                <span className="visually-hidden">{`${t('webhooks.xlDent.workstationIp')}: ${name}`}</span>
              }
              error={validateWorkstationAddress(t, text)}
            >
              <VantriInput
                placeholder={t('webhooks.xlDent.ipPlaceholder')}
                value={text}
                onChange={event => change({ [key]: event.currentTarget.value })}
              />
            </FormField>
          </td>
          <td>
            <Switch
              aria-label={`${t('webhooks.xlDent.enableDisable')}: ${name}`}
              checked={active}
              onCheckedChange={() => mutate(extension)}
              {...(isPending && DISABLED_BUTTON_ATTRIBUTES)}
            />
          </td>
        </>
      )
    },
    [t, values, change, mutate, isPending],
  )
  // The row with the error may be scrolled out of view, so the error is repeated beside the save button.
  const invalidExtension = extensions.find(({ ext_id: key }) =>
    validateWorkstationAddress(t, values[key] ?? ''),
  )
  return (
    <IntegrationFormLayout
      form={form}
      title={title}
      description={description}
      saveLabel={isActive ? t('webhooks.xlDent.update') : undefined}
      obstacles={
        form.isBlocked &&
        invalidExtension &&
        `${invalidExtension.ext_name}: ${validateWorkstationAddress(t, values[invalidExtension.ext_id] ?? '')}`
      }
    >
      <p>{t('webhooks.xlDent.tableDescription')}</p>
      {isActive ? (
        <div className={styles.table}>
          <ScrollingTable
            label={t('webhooks.xlDent.tableDescription')}
            columnWidths="1fr 7rem 1.5fr 8rem"
            minWidth="36rem"
            headers={(['extensionName', 'extensionNumber', 'workstationIp', 'enableDisable'] as const).map(
              column => (
                <th key={column} scope="col">
                  {t(`webhooks.xlDent.${column}`)}
                </th>
              ),
            )}
            itemData={extensions}
            getItemKey={extension => extension.ext_id}
            onBuildItemContent={renderCells}
          />
        </div>
      ) : (
        <p>{t('webhooks.xlDent.disabled')}</p>
      )}
      <p className={styles.note}>{t('webhooks.xlDent.devicesNote')}</p>
    </IntegrationFormLayout>
  )
}

/** Saves one address after the other. Rejected addresses stay in the form, and all others are saved. */
async function saveAddresses(pbxId: number, id: number, changes: Partial<Addresses>): Promise<void> {
  const failures: unknown[] = []
  for (const [extensionId, address = ''] of Object.entries(changes)) {
    await saveWorkstationAddress(pbxId, id, Number(extensionId), address).catch((failure: unknown) =>
      failures.push(failure),
    )
  }
  void invalidateRecords('integration')
  if (failures.length > 0) throw failures[0]
}
