// The recent activity on a contact's page. The service doesn't provide this data yet, so it only appears with example
// data in local development.
import { ArrowRight, MessageSquare, Phone, PhoneIncoming, Printer, Voicemail } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { formatPhoneNumber } from '@/core/formats/phone-numbers'
import { capitalizeText } from '@/core/formats/text'
import type { ContactNumber } from '@/people/contacts/contact-details'
import styles from './recent-activity.module.css'

const KINDS = {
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
  type: keyof typeof KINDS
  fromNumber?: string | ContactNumber | undefined
  toNumber?: string | ContactNumber | undefined
}

const HOUR_MS = 60 * 60_000
const OFFICE = '+12025550101'

export function RecentActivity({ numbers }: { numbers: readonly ContactNumber[] }) {
  const { t, i18n } = useTranslation()
  return (
    <section className={styles.panel}>
      <header className={styles.header}>
        <h3>{t('contactEventHistory.recentActivity')}</h3>
        <span>{t('contactEventHistory.timespanText')}</span>
      </header>
      <ol className={styles.events}>
        {createExamples(numbers[0]).map(({ id, date, type, fromNumber, toNumber }) => {
          const Icon = KINDS[type]
          return (
            <li key={id}>
              <time dateTime={date.toISOString()}>{date.toLocaleString(i18n.language)}</time>
              <span className={styles.kind}>
                <Icon size={16} aria-hidden />
                {t(`contactEventHistory.historyLabel.${type}`)}
              </span>
              <span className={styles.kind}>
                {describe(fromNumber)}
                {fromNumber && toNumber && <ArrowRight size={14} aria-hidden />}
                {describe(toNumber)}
              </span>
            </li>
          )
        })}
      </ol>
    </section>
  )
}

function describe(number: string | ContactNumber | undefined): string {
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
      ? { id, type, date, fromNumber: number, toNumber: OFFICE }
      : { id, type, date, fromNumber: OFFICE, toNumber: number }
  })
}
