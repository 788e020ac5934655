import { appI18n } from '@/core/texts/app-i18n'

const MINUTE_MS = 60_000
const HOUR = 60
const DAY = 24 * HOUR

/** Formats the time since `moment` in the largest whole unit, such as "5 mins ago". */
export function formatTimeAgo(moment: string): string {
  const minutes = Math.floor((Date.now() - Date.parse(moment)) / MINUTE_MS)
  if (minutes < 1) return appI18n.t('global.timeAgo.justNow')
  if (minutes < HOUR) return appI18n.t('global.timeAgo.minutesAgo', { count: minutes })
  if (minutes < DAY) return appI18n.t('global.timeAgo.hoursAgo', { count: Math.floor(minutes / HOUR) })
  return appI18n.t('global.timeAgo.daysAgo', { count: Math.floor(minutes / DAY) })
}
