import { useQuery } from '@tanstack/react-query'
import { useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import { INITIAL_TIME_ZONES, toIanaTimeZone } from '@/core/formats/time-zones'
import { timeZonesQuery } from '@/core/records/time-zones'
import type { ScheduleRecord } from '@/core/service/schedules'
import { FormDialog } from '@/ui/dialog/form-dialog'
import { Checkbox } from '@/ui/fields/checkbox'
import { FormField } from '@/ui/fields/form-field'
import { useRecordForm } from '@/ui/fields/record-form'
import { VantriInput } from '@/ui/fields/vantri-input'
import type { QueryContentProps } from '@/ui/placeholder/query-content'
import { SearchableCombobox } from '@/ui/select/searchable-combobox'
import { AlertBanner } from '@/ui/text/alert-banner'
import styles from './schedule-dialog.module.css'

export interface ScheduleFormValues {
  name: string
  description: string
  timeZone: string
  /** Only used for a new schedule. */
  hasDefaultHours: boolean
  /** Whether closures keep their local times in a new time zone. */
  movesOverrides: boolean
}

interface ScheduleDialogProps {
  /** Omitted to create a schedule. */
  schedule?: ScheduleRecord
  /** The default for a new schedule. */
  timeZone: string
  /** The query for the schedule's events. The form can't be saved before they have loaded. */
  events?: QueryContentProps<unknown>['query']
  overrideCount?: number
  open: boolean
  onClose: () => void
  /** Rejects with the error response, which the form shows. */
  save: (values: ScheduleFormValues, changes: Partial<ScheduleFormValues>) => Promise<ScheduleRecord>
  /** May navigate to another page, because there are no unsaved changes any more. */
  onSaved?: (schedule: ScheduleRecord) => void
}

export function ScheduleDialog({
  schedule,
  timeZone,
  events,
  overrideCount = 0,
  open,
  onClose,
  save,
  onSaved,
}: ScheduleDialogProps) {
  const { t } = useTranslation()
  const form = useRecordForm<ScheduleFormValues, ScheduleRecord>({
    saved: useMemo(
      () => ({
        name: schedule?.name ?? '',
        description: schedule?.description ?? '',
        timeZone: schedule?.time_zone ?? timeZone,
        hasDefaultHours: true,
        movesOverrides: true,
      }),
      [schedule, timeZone],
    ),
    validate: ({ name }) => ({
      name: name.trim() ? undefined : t('schedule.modal.create.validationNameRequired'),
    }),
    save,
    onSaved: savedSchedule => {
      onClose()
      onSaved?.(savedSchedule)
    },
  })
  const { values, change } = form
  const { data: zones = INITIAL_TIME_ZONES } = useQuery({ ...timeZonesQuery(), enabled: open })
  const options = zones.map(({ iana_time_zone, label }) => ({ id: iana_time_zone, label }))
  const isListed = options.some(({ id }) => id === values.timeZone)
  const hasNewTimeZone = schedule && values.timeZone !== schedule.time_zone
  return (
    <FormDialog
      form={form}
      {...(events && { queries: [events] })}
      open={open}
      onClose={onClose}
      title={t(schedule ? 'schedule.modal.editSchedule.title' : 'schedule.modal.create.title')}
      saveLabel={t(
        schedule ? 'schedule.modal.editSchedule.updateSchedule' : 'schedule.modal.create.saveSchedule',
      )}
      cancelLabel={t('schedule.modal.create.cancel')}
    >
      <FormField label={t('schedule.modal.create.nameLabel')} error={form.getError('name')} required>
        <VantriInput
          autoComplete="off"
          placeholder={t('schedule.modal.create.namePlaceholder')}
          value={values.name}
          onChange={event => change({ name: event.currentTarget.value })}
        />
      </FormField>
      <FormField label={t('schedule.modal.create.descriptionLabel')} error={form.getError('description')}>
        <VantriInput
          autoComplete="off"
          placeholder={t('schedule.modal.create.descriptionPlaceholder')}
          value={values.description}
          onChange={event => change({ description: event.currentTarget.value })}
        />
      </FormField>
      <FormField data-wide label={t('schedule.modal.create.timeZoneLabel')}>
        <SearchableCombobox
          options={isListed ? options : [{ id: values.timeZone, label: values.timeZone }, ...options]}
          value={values.timeZone}
          emptyMessage={t('systemSettings.general.noTimezonesFound')}
          onChange={zone => zone && change({ timeZone: toIanaTimeZone(zone) ?? zone })}
        />
      </FormField>
      {!schedule && (
        <Checkbox
          checked={values.hasDefaultHours}
          onCheckedChange={hasDefaultHours => change({ hasDefaultHours })}
        >
          {t('schedule.modal.create.defaultWeeklyHoursLabel')}
        </Checkbox>
      )}
      {hasNewTimeZone && (
        <div className={styles.move} data-wide>
          <AlertBanner type="warning">{t('schedule.modal.editSchedule.timezoneWarning')}</AlertBanner>
          {overrideCount > 0 && (
            <fieldset>
              <legend>{t('schedule.modal.editSchedule.applyTimezoneChanges')}</legend>
              <Checkbox
                checked={values.movesOverrides}
                onCheckedChange={movesOverrides => change({ movesOverrides })}
              >
                {t('schedule.modal.editSchedule.customEventsWithCount', { count: overrideCount })}
              </Checkbox>
              <p>{t('schedule.modal.editSchedule.customEventsHelp')}</p>
            </fieldset>
          )}
        </div>
      )}
    </FormDialog>
  )
}
