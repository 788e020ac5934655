/*
 * Edits the reset schedule of a PBX as a choice between a daily time and manual reset. The outer
 * component loads the settings and passes the saved time down, with `null` for manual. The form
 * keeps the choice and the time apart, and joins them into one value again to save or to detect
 * changes. A successful save updates the cached settings, which come back to the form as a new
 * saved time.
 */
import { useQuery } from '@tanstack/react-query'
import { type FormEvent, useId, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { VantriButton } from '@/ui/button/vantri-button'
import { Radio, RadioGroup } from '@/ui/fields/radio'
import { useRecordForm } from '@/ui/fields/record-form'
import { QueryContent } from '@/ui/placeholder/query-content'
import { TimeSelect } from '../clock/time-select'
import type { CurrentHotel } from '../records/hotel'
import { hotelSettingsQuery, useSaveRoomResetSchedule } from './reset-schedule'
import styles from './room-reset.module.css'

/**
 * Offered if no time has been saved, so that the time field isn't empty while the reset is manual.
 */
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
  const element = useRef<HTMLFormElement>(null)
  const { mutateAsync: save } = useSaveRoomResetSchedule(pbx)
  const [saved, setSaved] = useState({ isDaily: savedTime !== null, time: savedTime ?? DEFAULT_TIME })
  const { values, change, isSaving, submit } = useRecordForm({
    saved,
    // If saving fails, `save` throws and the focus stays where it is. It also stays if the user
    // has meanwhile moved it out of the form.
    save: async ({ isDaily, time }) => {
      await save(isDaily ? time : null)
      // The "Save" button disappears, so the focus moves to the selected option.
      if (element.current?.contains(document.activeElement))
        element.current.querySelector<HTMLElement>('input:checked')?.focus()
    },
  })
  // The comparison below adopts a saved time that changed outside this state. If `saved` stands
  // for "05:00:00" and "06:30:00" arrives, the state is set during rendering. The next render
  // finds both equal, which ends the repetition.
  const { isDaily, time } = values
  // The form keeps the last time while the rooms are reset manually.
  if (savedTime !== (saved.isDaily ? saved.time : null))
    setSaved({ isDaily: savedTime !== null, time: savedTime ?? time })
  // The time doesn't count as changed while the rooms are reset manually.
  const isChanged = (isDaily ? time : null) !== savedTime
  // Without `preventDefault` the browser would submit the form itself and reload the page. The
  // conditions are repeated here because a form can be submitted without its button.
  const handleSubmit = (event: FormEvent) => {
    event.preventDefault()
    if (maySave && isChanged) void submit()
  }
  // The time field works without seconds: "05:00:00" is passed as "05:00", and ":00" is added
  // again on a change. Picking a time also selects the daily option.
  return (
    <form ref={element} className={styles.form} aria-labelledby={titleId} onSubmit={handleSubmit}>
      <h2 id={titleId}>{t('hotels.settings.resetRoomsToDirty')}</h2>
      <RadioGroup
        aria-labelledby={titleId}
        className={styles.options}
        value={isDaily ? 'daily' : 'manually'}
        disabled={!maySave}
        onValueChange={value => change({ isDaily: value === 'daily' })}
      >
        <div className={styles.daily}>
          <Radio value="daily">{t('hotels.settings.everyDayAt')}</Radio>
          <div className={styles.time}>
            <TimeSelect
              value={time.replace(/:00$/, '')}
              stepMinutes={30}
              disabled={!maySave}
              onChange={next => change({ isDaily: true, time: `${next}:00` })}
            />
          </div>
        </div>
        <Radio value="manually">{t('hotels.settings.manually')}</Radio>
      </RadioGroup>
      {maySave && (isChanged || isSaving) && (
        <VantriButton type="submit" isLoading={isSaving} className={styles.save}>
          {t('hotels.settings.saveSchedule')}
        </VantriButton>
      )}
    </form>
  )
}
