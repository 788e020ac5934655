import type { ParseKeys } from 'i18next'
import { CalendarDays, CircleCheck, CircleMinus, DollarSign, History, ShieldPlus } from 'lucide-react'
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { getContactFullName } from '@/telephony/calls/caller-contact'
import { StatusBadge } from '@/ui/badge/status-badge'
import { useExternalIdField } from '@/ui/branding/use-partner-branding'
import type { IconComponent } from '@/ui/icons/icon-component'
import type { PhoneCall } from '../../../bridge/calls'
import { getContactFirstName, getContactStatusLabel, getPatientIdentifier } from '../contact-identity'
import styles from './caller-details-list.module.css'
import { formatMonthDayYear, readPatientDetails } from './patient-details'

const STATUS_APPEARANCES = { Active: { label: 'Active', colorPalette: 'green' } } as const

type Row = [label: ParseKeys, value: ReactNode, icon?: IconComponent]

/** Shows the known details of the caller. */
export function CallerDetailsList({ call }: { call: PhoneCall }) {
  const { t } = useTranslation()
  const idField = useExternalIdField()
  const { contactInfo: contact, destinationNumber, extensionNumber, extensionName } = call
  if (!contact) return null
  const { dateOfBirth, defaultLocation, nextAppointment, previousAppointment, insurance, balance } =
    readPatientDetails(contact)
  const extension = extensionName ? `${extensionName} (${extensionNumber})` : extensionNumber
  const person: Row[] = [
    ['popup.personCard.fullName', getContactFullName(contact)],
    ['popup.personCard.dateOfBirth', dateOfBirth],
    ['popup.personCard.patientNumber', getPatientIdentifier(contact, idField)],
    ['popup.personCard.inboundNumber', destinationNumber],
    ['popup.personCard.extension', extensionNumber && extension],
    ['popup.personCard.defaultLocation', defaultLocation],
  ]
  const practice: Row[] = [
    [
      'popup.personCard.nextAppointment',
      nextAppointment && (
        <>
          {formatMonthDayYear(nextAppointment.start)}
          <AppointmentStatusIcon status={nextAppointment.status} />
        </>
      ),
      CalendarDays,
    ],
    [
      'popup.personCard.previousAppointment',
      previousAppointment && formatMonthDayYear(previousAppointment.start),
      History,
    ],
    ['popup.personCard.insurance', insurance, ShieldPlus],
    [
      'popup.personCard.balance',
      balance !== undefined && t('global.currency.default', { value: balance }),
      DollarSign,
    ],
  ]
  const firstName = getContactFirstName(contact)
  const status = getContactStatusLabel(contact)
  return (
    <div className={styles.details}>
      {firstName && (
        <p className={styles.name}>
          "{firstName}"
          {status && (
            <StatusBadge
              status={status}
              config={STATUS_APPEARANCES}
              fallback={{ label: status, colorPalette: 'gray' }}
            />
          )}
        </p>
      )}
      {[person, practice].map(rows => (
        <DetailRows key={rows[0]?.[0]} rows={rows} />
      ))}
    </div>
  )
}

function DetailRows({ rows }: { rows: Row[] }) {
  const { t } = useTranslation()
  const knownRows = rows.filter(([, value]) => value)
  if (knownRows.length === 0) return null
  return (
    <dl className={styles.rows}>
      {knownRows.map(([label, value, Icon]) => (
        <div key={label} className={styles.row}>
          <dt>
            {Icon && <Icon width={16} height={16} aria-hidden />}
            {t(label)}
          </dt>
          <dd>{value}</dd>
        </div>
      ))}
    </dl>
  )
}

/** Shows the status of an appointment as an icon. `status` is the text of the practice software. */
function AppointmentStatusIcon({ status }: { status: string }) {
  if (!status) return null
  const isConfirmed = status.toLowerCase() === 'confirmed'
  const StatusIcon = isConfirmed ? CircleCheck : CircleMinus
  return (
    <StatusIcon
      width={16}
      height={16}
      className={styles.mark}
      data-confirmed={isConfirmed || undefined}
      aria-label={status}
    />
  )
}
