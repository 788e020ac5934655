import { atom } from 'jotai'
import { useEffect } from 'react'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { WebPhoneAnalyticsEvent } from '@/core/analytics/web-phone-events'
import { getLocks } from '../page/tab-locks'
import { useAtomSlice } from '../storage/atom-slice'
import { isAgentModeAtom } from './agent-mode'
import { type AppSettings, appSettingsAtom, changeAppSettings, useAppSetting } from './stored-settings'
import { isWebPhoneSetUpAtom } from './web-phone'

/** In hours, except `INDEFINITE` and `TOMORROW`. */
export const DoNotDisturbDuration = {
  INDEFINITE: 0,
  TOMORROW: -1,
  HALF_HOUR: 0.5,
  ONE_HOUR: 1,
  TWO_HOURS: 2,
  FOUR_HOURS: 4,
  EIGHT_HOURS: 8,
} as const
export type DoNotDisturbDuration = (typeof DoNotDisturbDuration)[keyof typeof DoNotDisturbDuration]

const HOUR_MS = 3_600_000
const MAX_CHECK_DELAY_MS = 60_000
/** Time until all tabs have received the change. */
const SYNC_MS = 5_000

type DoNotDisturbEnd = AppSettings['webPhone']['doNotDisturbTimestamp']

/**
 * The end of do-not-disturb as it applies now. Agents and users without the web phone have no button to see or end
 * do-not-disturb. The stored end then has no effect until the user has that button again.
 */
export const doNotDisturbEndAtom = atom(
  (get): DoNotDisturbEnd =>
    get(isWebPhoneSetUpAtom) && !get(isAgentModeAtom)
      ? get(appSettingsAtom).webPhone.doNotDisturbTimestamp
      : undefined,
)

/**
 * Returns whether do-not-disturb is on, given the value of `doNotDisturbEndAtom`. An end that has passed can still be
 * stored for a while.
 */
export function isBeforeDoNotDisturbEnd(end: DoNotDisturbEnd): boolean {
  return end === null || (end !== undefined && Date.parse(end) > Date.now())
}

export function useIsDoNotDisturbOn(): boolean {
  return useAtomSlice(doNotDisturbEndAtom, isBeforeDoNotDisturbEnd)
}

/** Turns do-not-disturb on for the given time, or off if undefined. */
export function setDoNotDisturb(hours?: DoNotDisturbDuration): void {
  if (hours === undefined) telemetry.track(AnalyticsNamespace.WEB_PHONE, WebPhoneAnalyticsEvent.DndOff)
  else telemetry.track(AnalyticsNamespace.WEB_PHONE, WebPhoneAnalyticsEvent.DndOn, { hours })
  changeAppSettings('webPhone', {
    doNotDisturbTimestamp: hours === undefined ? undefined : getEndTime(hours),
  })
}

function getEndTime(hours: DoNotDisturbDuration): string | null {
  const now = new Date()
  switch (hours) {
    case DoNotDisturbDuration.INDEFINITE:
      return null
    case DoNotDisturbDuration.TOMORROW:
      return new Date(now.getFullYear(), now.getMonth(), now.getDate() + 1).toISOString()
    default:
      return new Date(now.getTime() + hours * HOUR_MS).toISOString()
  }
}

/**
 * Turns do-not-disturb off at its end time, or immediately if that passed while no page was open. Used by the root
 * component of the main window.
 */
export function useDoNotDisturbTimer(): void {
  const end = useAppSetting(settings => settings.webPhone.doNotDisturbTimestamp)
  useEffect(() => {
    if (end == null) return
    let timer: ReturnType<typeof setTimeout> | undefined
    // The clock may be set back in the meantime.
    const endsAt = performance.now() + Date.parse(end) - Date.now()
    const check = () => {
      const remainingMs = Math.min(Date.parse(end) - Date.now(), endsAt - performance.now())
      if (remainingMs <= 0) return turnOffInOneTab()
      // Timers stop while the computer sleeps, so the clock is checked repeatedly.
      timer = setTimeout(check, Math.min(remainingMs, MAX_CHECK_DELAY_MS))
    }
    check()
    return () => clearTimeout(timer)
  }, [end])
}

/** Turns do-not-disturb off in one tab only, because all tabs reach the end at the same time. */
function turnOffInOneTab(): void {
  const locks = getLocks()
  if (locks) {
    void locks.request('do-not-disturb-end', { ifAvailable: true }, async lock => {
      if (!lock) return
      setDoNotDisturb()
      await new Promise(resolve => setTimeout(resolve, SYNC_MS))
    })
  } else setDoNotDisturb()
}
