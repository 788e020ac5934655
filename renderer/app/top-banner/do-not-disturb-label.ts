import type { TFunction } from 'i18next'
import { createDateFormatter } from '@/core/formats/date-formatter'
import { isBeforeDoNotDisturbEnd } from '@/core/settings/do-not-disturb'

interface DoNotDisturbLabel {
  title: string
  enabled: boolean
  subtitle?: string
}

/** The time has the same format in all languages. */
const endFormat = createDateFormatter('en-US', { hour: 'numeric', minute: '2-digit' })

/** Returns the texts for the stored end of do-not-disturb. */
export function getDoNotDisturbLabel(end: string | null | undefined, t: TFunction): DoNotDisturbLabel {
  if (!isBeforeDoNotDisturbEnd(end)) return { title: t('webPhone.receivingCalls'), enabled: false }
  return {
    title: t('webPhone.doNotDisturb.title'),
    enabled: true,
    ...(end && { subtitle: t('webPhone.doNotDisturb.until', { time: endFormat.format(new Date(end)) }) }),
  }
}
