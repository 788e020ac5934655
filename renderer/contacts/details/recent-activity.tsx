// The recent activity on a contact's page. The service doesn't provide this data yet, so it only appears with example
// data in local development.
import { ArrowRight, MessageSquare, Phone, PhoneIncoming, Printer, Voicemail } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { formatPhoneNumber } from '@/core/formats/phone-numbers'
import { capitalizeText } from '@/core/formats/text'
import type { ContactNumber } from '@/people/contacts/contact-details'
import styles from './recent-activity.module.css'

const EVENT_ICONS = {
  messaging: MessageSquare,
  inboundCall: PhoneIncoming,
  outboundCall: Phone,
  inboundFax: Printer,
  outboundFax: Printer,
  voicemail: Voicemail,
} as const

interface ContactEvent {
  id: number
  date: Date
  type: keyof typeof EVENT_ICONS
  fromNumber?: string | ContactNumber | undefined
  toNumber?: string | ContactNumber | undefined
}

const HOUR_MS = 60 * 60_000
const OFFICE_NUMBER = '+12025550101'

export function ExampleRecentActivitySection({ numbers }: { numbers: readonly ContactNumber[] }) {
  const { t, i18n } = useTranslation()
  return (
    <section className={styles.panel}>
      <header className={styles.header}>
        <h3>{t('contactEventHistory.recentActivity')}</h3>
        <span>{t('contactEventHistory.timespanText')}</span>
      </header>
      <ol className={styles.events}>
        {createExamples(numbers[0]).map(({ id, date, type, fromNumber, toNumber }) => {
          const Icon = EVENT_ICONS[type]
          return (
            <li key={id}>
              <time dateTime={date.toISOString()}>{date.toLocaleString(i18n.language)}</time>
              <span className={styles.kind}>
                <Icon size={16} aria-hidden />
                {t(`contactEventHistory.historyLabel.${type}`)}
              </span>
              <span className={styles.kind}>
                {formatParty(fromNumber)}
                {fromNumber && toNumber && <ArrowRight size={14} aria-hidden />}
                {formatParty(toNumber)}
              </span>
            </li>
          )
        })}
      </ol>
    </section>
  )
}

function formatParty(number: string | ContactNumber | undefined): string {
  if (!number) return ''
  if (typeof number === 'string') return formatPhoneNumber(number)
  return `${capitalizeText(number.label)}: ${formatPhoneNumber(number.number)}`
}

function createExamples(number: ContactNumber | undefined): ContactEvent[] {
  const types = ['inboundCall', 'messaging', 'voicemail', 'outboundFax', 'outboundCall'] as const
  return types.map((type, id) => {
    const isFromContact = type === 'inboundCall' || type === 'voicemail'
    const date = new Date(Date.now() - (id + 1) * 29 * HOUR_MS)
    return isFromContact
      ? { id, type, date, fromNumber: number, toNumber: OFFICE_NUMBER }
      : { id, type, date, fromNumber: OFFICE_NUMBER, toNumber: number }
  })
}
