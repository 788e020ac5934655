import { useQuery } from '@tanstack/react-query'
import { type FormEvent, useId, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { VantriButton } from '@/ui/button/vantri-button'
import { Radio, RadioGroup } from '@/ui/fields/radio'
import { QueryContent } from '@/ui/placeholder/query-content'
import { TimeSelect } from '../clock/time-select'
import type { CurrentHotel } from '../records/hotel'
import { hotelSettingsQuery, useSaveRoomResetSchedule } from './reset-schedule'
import styles from './room-reset.module.css'

const DEFAULT_TIME = '05:00:00'

interface RoomResetProps {
  pbx: CurrentHotel['pbx']
  maySave: boolean
}

/** Selects whether all rooms are set to dirty daily at a fixed time, or manually. */
export function DailyRoomResetSection({ pbx, maySave }: RoomResetProps) {
  const { t } = useTranslation()
  const settings = useQuery(hotelSettingsQuery(pbx))
  return (
    <QueryContent query={settings} errorTitle={t('hotels.errors.loadPbxSettings')}>
      {({ reset_schedule }) => <ResetForm {...{ pbx, maySave }} savedTime={reset_schedule || null} />}
    </QueryContent>
  )
}

function ResetForm({ pbx, maySave, savedTime }: RoomResetProps & { savedTime: string | null }) {
  const { t } = useTranslation()
  const titleId = useId()
  const [isDaily, setIsDaily] = useState(savedTime !== null)
  const [time, setTime] = useState(savedTime ?? DEFAULT_TIME)
  const save = useSaveRoomResetSchedule(pbx)
  const selectedTime = isDaily ? time : null
  const submit = (event: FormEvent<HTMLFormElement>) => {
    event.preventDefault()
    const form = event.currentTarget
    if (!maySave || selectedTime === savedTime || save.isPending) return
    // The "Save" button disappears, so the focus moves to the selected option.
    const onSuccess = () => {
      if (form.contains(document.activeElement)) form.querySelector<HTMLElement>('input:checked')?.focus()
    }
    save.mutate(selectedTime, { onSuccess })
  }
  return (
    <form className={styles.form} aria-labelledby={titleId} onSubmit={submit}>
      <h2 id={titleId}>{t('hotels.settings.resetRoomsToDirty')}</h2>
      <RadioGroup
        aria-labelledby={titleId}
        className={styles.options}
        value={isDaily ? 'daily' : 'manually'}
        disabled={!maySave}
        onValueChange={value => setIsDaily(value === 'daily')}
      >
        <div className={styles.daily}>
          <Radio value="daily">{t('hotels.settings.everyDayAt')}</Radio>
          <div className={styles.time}>
            <TimeSelect
              value={time.replace(/:00$/, '')}
              stepMinutes={30}
              disabled={!maySave}
              onChange={next => {
                setTime(`${next}:00`)
                setIsDaily(true)
              }}
            />
          </div>
        </div>
        <Radio value="manually">{t('hotels.settings.manually')}</Radio>
      </RadioGroup>
      {maySave && (selectedTime !== savedTime || save.isPending) && (
        <VantriButton type="submit" isLoading={save.isPending} className={styles.save}>
          {t('hotels.settings.saveSchedule')}
        </VantriButton>
      )}
    </form>
  )
}
