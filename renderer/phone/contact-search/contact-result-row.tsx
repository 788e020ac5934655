/*
 * Lays out the rows of the contact search: one for a contact that was found, and one for the
 * number that the user typed. Both fill the same `Row` with a text and a call button. Their clicks
 * end in the same `onStartCall`, which takes either a contact with the chosen number or a plain
 * number.
 */
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { formatPhoneNumber } from '@/core/formats/phone-numbers'
import { capitalizeText } from '@/core/formats/text'
import type { ContactDetails } from '@/people/contacts/contact-details'
import { ExtensionBadge } from '@/ui/badge/extension-badge'
import { classNames } from '@/ui/theme/class-names'
import type { StartCallFunction } from '../out-of-call/use-start-call'
import { CallContactButton } from './call-contact-button'
import styles from './contact-result-row.module.css'

/** A contact that matches the search, with its call button. */
export function ContactResultRow({
  contact,
  onStartCall,
}: {
  contact: ContactDetails
  onStartCall: StartCallFunction
}) {
  const { name, defaultNumber, numbers } = contact
  // Without a default number there is nothing to call, so the row shows only the name. The return
  // also lets the code below rely on `defaultNumber`.
  if (!defaultNumber) return <Row name={name} />
  // An extension is shown as a badge and without phone number formatting. Other numbers get their
  // label in front.
  const { number, label, isExtension } = defaultNumber
  return (
    <Row
      name={name}
      detail={
        isExtension ? (
          <ExtensionBadge size="lg" extension={number} />
        ) : (
          <>
            {capitalizeText(label)}: <span className={styles.number}>{formatPhoneNumber(number)}</span>
          </>
        )
      }
    >
      <CallContactButton
        name={name}
        defaultNumber={defaultNumber}
        numbers={numbers}
        onStartCall={contactNumber => onStartCall({ contact, contactNumber })}
      />
    </Row>
  )
}

/** Offers to call the typed number itself while no contact with this number has been found. */
export function TypedNumberRow({ number, onStartCall }: { number: string; onStartCall: StartCallFunction }) {
  // The button gets no `numbers`, so it has no menu, and its argument can be ignored: it would
  // only be the same number in an object.
  const { t } = useTranslation()
  return (
    <Row name="" detail={t('callContactButton.callNumber', { number: formatPhoneNumber(number) })}>
      <CallContactButton name="" defaultNumber={{ number }} onStartCall={() => onStartCall(number)} />
    </Row>
  )
}

interface RowProps {
  name: string
  detail?: ReactNode
  children?: ReactNode
}

/**
 * An empty `name` leaves out both the name's paragraph and the `known` style. The action container
 * stays even if the row has no button.
 */
function Row({ name, detail, children }: RowProps) {
  return (
    <div className={classNames(styles.row, name && styles.known)}>
      <div className={styles.texts}>
        {name && <p className={styles.name}>{name}</p>}
        {detail && <p>{detail}</p>}
      </div>
      <div className={styles.action}>{children}</div>
    </div>
  )
}
