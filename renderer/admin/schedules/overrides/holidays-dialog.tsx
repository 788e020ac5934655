import { useQuery } from '@tanstack/react-query'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { showErrorToast } from '@/core/announcements/toasts'
import type { HolidayTemplate, ScheduleEventFields } from '@/core/service/schedules'
import { ButtonVariant, VantriButton } from '@/ui/button/vantri-button'
import { ModalDialog } from '@/ui/dialog/modal-dialog'
import { UnsavedChangesGuard } from '@/ui/dialog/unsaved-changes-dialog'
import { Checkbox } from '@/ui/fields/checkbox'
import { EmptyState } from '@/ui/placeholder/empty-state'
import { QueryContent } from '@/ui/placeholder/query-content'
import { findCurrentOrNextOccurrence, runAndWarnOnReadError } from '../events/schedule-event'
import { holidayTemplatesQuery } from '../schedules-queries'
import { formatEventOccurrence } from './format-event-occurrence'
import styles from './overrides.module.css'

interface AddHolidaysDialogProps {
  timeZone: string
  open: boolean
  onClose: () => void
  /** Called when the user wants to enter a closure that is not in the list. */
  onCustomHours: () => void
  /** Shows a toast with the result. */
  add: (changes: ScheduleEventFields[]) => Promise<void>
}

export function AddHolidaysDialog({ timeZone, open, onClose, onCustomHours, add }: AddHolidaysDialogProps) {
  const { t } = useTranslation()
  const templates = useQuery({ ...holidayTemplatesQuery(), enabled: open })
  const [selectedKeys, setSelectedKeys] = useState<readonly string[]>([])
  const [isAdding, setIsAdding] = useState(false)
  const close = () => {
    setSelectedKeys([])
    onClose()
  }
  const submit = async () => {
    if (selectedKeys.length === 0) {
      return showErrorToast({
        message: t('schedule.holidays.validation.noneSelectedTitle'),
        description: t('schedule.holidays.validation.noneSelectedDescription'),
      })
    }
    setIsAdding(true)
    const selectedTemplates = (templates.data ?? []).filter(template =>
      selectedKeys.includes(toKey(template)),
    )
    await add(selectedTemplates.map(template => toEvent(template, timeZone)))
    setIsAdding(false)
    close()
  }
  return (
    <ModalDialog
      open={open}
      appearance="kit"
      size="lg"
      title={t('schedule.holidays.modal.title')}
      closeDisabled={isAdding}
      onClose={close}
      footer={
        <>
          <span role="status">{isAdding && t('schedule.holidays.submitting')}</span>
          <VantriButton variant={ButtonVariant.Default_100} disabled={isAdding} onClick={close}>
            {t('schedule.common.cancel')}
          </VantriButton>
          <VantriButton
            isLoading={isAdding}
            aria-disabled={selectedKeys.length === 0 || undefined}
            onClick={submit}
          >
            {t('schedule.holidays.actions.addWithCount', { count: selectedKeys.length })}
          </VantriButton>
        </>
      }
    >
      {open && selectedKeys.length > 0 && <UnsavedChangesGuard />}
      <p>{t('schedule.holidays.modal.description')}</p>
      <QueryContent query={templates} errorTitle={t('schedule.holidays.error.failedToLoad')}>
        {data =>
          data.length === 0 ? (
            <EmptyState title={t('schedule.holidays.empty')} />
          ) : (
            <ul className={styles.templates}>
              {data.map(template => {
                const key = toKey(template)
                return (
                  <li key={key}>
                    <Checkbox
                      checked={selectedKeys.includes(key)}
                      disabled={isAdding}
                      onCheckedChange={isOn =>
                        setSelectedKeys(
                          isOn ? [...selectedKeys, key] : selectedKeys.filter(other => other !== key),
                        )
                      }
                    >
                      {template.summary || t('schedule.holidays.common.unknown')}
                    </Checkbox>
                    <span className={styles.muted}>{formatNextOccurrence(template, timeZone)}</span>
                  </li>
                )
              })}
            </ul>
          )
        }
      </QueryContent>
      <p className={styles.prompt}>
        {t('schedule.holidays.customPrompt.prefix')}{' '}
        <VantriButton variant={ButtonVariant.Brand_Text} disabled={isAdding} onClick={onCustomHours}>
          {t('schedule.holidays.customPrompt.link')}
        </VantriButton>
      </p>
    </ModalDialog>
  )
}

function toKey({ summary, dtstart }: HolidayTemplate): string {
  return `${summary} ${dtstart}`
}

function formatNextOccurrence(template: HolidayTemplate, timeZone: string): string {
  const next = runAndWarnOnReadError(() => findCurrentOrNextOccurrence(template, timeZone))
  return next ? formatEventOccurrence(next) : '—'
}

function toEvent(template: HolidayTemplate, timeZone: string): ScheduleEventFields {
  const { summary, dtstart, dtend, duration, rrule, rdate, exdate } = template
  return {
    summary,
    dtstart,
    ...(dtend && { dtend }),
    ...(duration && { duration }),
    rrule: rrule ?? null,
    rdate: rdate ?? null,
    exdate: exdate ?? null,
    fbtype: 'BUSY',
    switchboard_routing: template.switchboard_routing ?? 'HOLIDAY',
    time_zone: timeZone,
  }
}
