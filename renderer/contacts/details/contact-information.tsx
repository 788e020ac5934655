import { useTranslation } from 'react-i18next'
import type { ContactDetails } from '@/people/contacts/contact-details'
import styles from './contact-information.module.css'
import { ContactNumberRow } from './number-row'
import { CONTACT_SOURCE_APPEARANCES } from './sources'

/** The section with the phone numbers and the source of a contact. */
export function ContactInformation({ details, search }: { details: ContactDetails; search: string }) {
  const { t } = useTranslation()
  const { label, logo: Logo } =
    CONTACT_SOURCE_APPEARANCES[details.source] ?? CONTACT_SOURCE_APPEARANCES.unknown
  return (
    <section className={styles.panel}>
      <h3 className={styles.heading}>{t('contactItems.contactInformation')}</h3>
      {details.numbers.length === 0 ? (
        <p className={styles.row}>{t('contactItems.emptyContactItem')}</p>
      ) : (
        <ul>
          {details.numbers.map((number, index) => (
            // A contact may have the same number twice, so the index is part of the key.
            // biome-ignore lint/suspicious/noArrayIndexKey: the rows have no state and keep their order
            <li key={`${number.id} ${index}`} className={styles.row}>
              <ContactNumberRow contact={details} contactNumber={number} search={search} />
            </li>
          ))}
        </ul>
      )}
      {details.sourceName && (
        <div className={styles.row}>
          <span>{t('contactItems.contactSource')}</span>
          <Logo width={24} height={24} aria-hidden />
          <strong>{details.sourceName}</strong>
          <span>{t('contactItems.fromPms', { pmsName: label })}</span>
        </div>
      )}
    </section>
  )
}
