// The sections on the page of a phone number.
import { useQuery } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import type { PhoneNumberRecord } from '@/core/service/phone-numbers'
import { formatDateTime } from '@/core/texts/moments'
import { DetailRow } from '@/ui/card/detail-rows'
import { Badge, PhoneNumberStatusBadge, PhoneNumberTypeBadge } from '../number-badges'
import { getPhoneNumberCountry } from '../number-formats'
import { textRelayIntegrationsQuery } from '../number-queries'
import { getCarrierPageUrl } from './carrier-portal'
import styles from './number-details.module.css'
import { PhoneNumberSectionLayout } from './number-section-layout'

/**
 * The sections for carriers, emergency calls, metrics and timestamps accept `isInternal` but don't
 * read it. They show the same rows to everyone, so whether a user gets to see them at all is up to
 * the component that renders them.
 */
interface SectionProps {
  record: PhoneNumberRecord
  /** Whether the user is staff, who see more details. */
  isInternal: boolean
}

/**
 * The `name` given to the layout is the key under which the collapsed state is stored. It has to
 * differ from the names of the other sections, or both would fold together, and changing it makes
 * the section forget its state.
 */
export function PhoneNumberGeneralSection({ record, isInternal }: SectionProps) {
  const { t } = useTranslation()
  return (
    <PhoneNumberSectionLayout name="general" title={t('phoneNumbers.detail.sectionGeneral')}>
      <DetailRow label={t('phoneNumbers.detail.fieldName')}>{record.name}</DetailRow>
      <DetailRow label={t('phoneNumbers.detail.fieldCallerId')}>{record.caller_identification}</DetailRow>
      <DetailRow label={t('phoneNumbers.detail.fieldType')}>
        <PhoneNumberTypeBadge type={record.type} />
      </DetailRow>
      <DetailRow label={t('phoneNumbers.detail.fieldStatus')}>
        <PhoneNumberStatusBadge status={record.status} />
      </DetailRow>
      {isInternal && (
        <>
          <DetailRow label={t('phoneNumbers.detail.fieldCountryCode')}>
            {getPhoneNumberCountry(record)}
          </DetailRow>
          <DetailRow label={t('phoneNumbers.detail.fieldTollFree')}>
            {t(record.toll_free ? 'phoneNumbers.list.yes' : 'phoneNumbers.list.no')}
          </DetailRow>
        </>
      )}
    </PhoneNumberSectionLayout>
  )
}

/**
 * Staff see the PBX row only if the record has a PBX, while the row for the server group stays and
 * is merely empty without one. The badge needs `active` to be exactly false, so a PBX whose state
 * is not given is not marked as inactive.
 */
export function PhoneNumberRoutingSection({ record, isInternal }: SectionProps) {
  const { t } = useTranslation()
  // The rows below fall back with `||`, so an empty string counts as missing too. An extension
  // with the number '' shows `call_endpoint`, and if that is also empty, the text for no
  // extension. A `group` of 3 shows "Group 3", and null shows the text for off.
  const { pbx, extension, call_endpoint, local_presence: group } = record
  return (
    <PhoneNumberSectionLayout name="routing" title={t('phoneNumbers.detail.sectionRouting')}>
      {isInternal && pbx && (
        <DetailRow label={t('phoneNumbers.detail.fieldPbx')}>
          {pbx.name}{' '}
          {pbx.active === false && <Badge color="orange">{t('phoneNumbers.detail.inactive')}</Badge>}
        </DetailRow>
      )}
      {isInternal && (
        <DetailRow label={t('phoneNumbers.detail.fieldPbxServerGroup')}>
          {pbx?.server_group?.name || pbx?.server_group?.host}
        </DetailRow>
      )}
      <DetailRow label={t('phoneNumbers.detail.fieldExtension')}>
        {extension?.number || call_endpoint || t('phoneNumbers.edit.noExtension')}
      </DetailRow>
      <DetailRow label={t('phoneNumbers.detail.fieldSendFaxesFrom')}>
        {record.fax_extension?.name || t('phoneNumbers.detail.usePbxDefault')}
      </DetailRow>
      <DetailRow label={t('phoneNumbers.detail.fieldSourceTracking')}>{record.prepend_string}</DetailRow>
      <DetailRow label={t('phoneNumbers.detail.fieldLocalPresence')}>
        {group ? `Group ${group}` : t('phoneNumbers.detail.off')}
      </DetailRow>
    </PhoneNumberSectionLayout>
  )
}

/**
 * Voice and texting can be with different carriers, so each row passes its own name and remote ID.
 * The phone number is the same for both.
 */
export function PhoneNumberCarriersSection({ record }: SectionProps) {
  const { t } = useTranslation()
  return (
    <PhoneNumberSectionLayout name="providers" title={t('phoneNumbers.detail.sectionProviders')}>
      <DetailRow label={t('phoneNumbers.detail.fieldVoiceProvider')}>
        <Provider
          name={record.voice_provider}
          remoteId={record.voice_provider_remote_id}
          number={record.number}
        />
      </DetailRow>
      <DetailRow label={t('phoneNumbers.detail.fieldSmsProvider')}>
        <Provider
          name={record.sms_provider}
          remoteId={record.sms_provider_remote_id}
          number={record.number}
        />
      </DetailRow>
    </PhoneNumberSectionLayout>
  )
}

interface ProviderProps {
  name: string | null | undefined
  remoteId: string | null | undefined
  number: string
}

/**
 * Shows the name of a carrier, or a dash if there is none, and adds a link when an address can be
 * built for its page. The link opens a new tab, and `noopener noreferrer` keeps that page from
 * reaching this window or learning its address.
 */
function Provider({ name, remoteId, number }: ProviderProps) {
  const { t } = useTranslation()
  // The name is shown whether or not there is an address, so a carrier without a page still
  // appears as plain text.
  const page = getCarrierPageUrl({ provider: name, remoteId, number })
  return (
    <>
      {name || '—'}
      {page && (
        <a href={page} target="_blank" rel="noopener noreferrer" className={styles.externalLink}>
          {t('phoneNumbers.detail.viewInProvider', { provider: name })}
        </a>
      )}
    </>
  )
}

/**
 * `sms_activated_at` is both the switch and the value of the first row: a date means that texting
 * is on and is shown as such, and no date shows "no". The integration row appears for staff only
 * while the relay is on, and it stays empty if the record has no integration ID.
 */
export function PhoneNumberTextingSection({ record, isInternal }: SectionProps) {
  const { t } = useTranslation()
  // `sms_information` can be missing, so it is read with `?.` below. The relay then counts as off
  // and the group row is empty.
  const { sms_information: texting, campaign_id: campaign } = record
  return (
    <PhoneNumberSectionLayout name="sms" title={t('phoneNumbers.detail.sectionSms')}>
      <DetailRow label={t('phoneNumbers.detail.fieldSmsEnabled')}>
        {record.sms_activated_at ? formatDateTime(record.sms_activated_at) : t('phoneNumbers.list.no')}
      </DetailRow>
      {isInternal && (
        <DetailRow label={t('phoneNumbers.detail.fieldSmsRelay')}>
          {t(texting?.relay ? 'phoneNumbers.detail.on' : 'phoneNumbers.detail.off')}
        </DetailRow>
      )}
      {isInternal && texting?.relay && (
        <DetailRow label={t('phoneNumbers.detail.fieldSmsRelayIntegration')}>
          {record.integration_id && <Integration pbxId={record.pbx_id} id={record.integration_id} />}
        </DetailRow>
      )}
      <DetailRow label={t('phoneNumbers.detail.fieldSmsGroup')}>{texting?.group_name}</DetailRow>
      {isInternal && (
        <DetailRow label={t('phoneNumbers.detail.fieldCampaignId')}>
          {campaign && (
            <>
              {campaign}
              {record.is_campaign_registered && (
                <span className={styles.registered}> ({t('phoneNumbers.detail.registered')})</span>
              )}
            </>
          )}
        </DetailRow>
      )}
    </PhoneNumberSectionLayout>
  )
}

/**
 * This is a component of its own because a hook can't be called conditionally. The section renders
 * it only for staff, with the relay on and an integration ID set, so the list of integrations is
 * not requested from here in other cases.
 */
function Integration({ pbxId, id }: { pbxId: number; id: number }) {
  const integrations = useQuery(textRelayIntegrationsQuery(pbxId))
  // The ID stands in for the name while the list loads, if it can't be loaded, or if the
  // integration is not in it. An ID of 12 shows "#12" until an entry with that ID arrives.
  return integrations.data?.find(entry => entry.id === id)?.name ?? `#${id}`
}

/**
 * Each finding is both the text of its row and its React key, so the findings of one number have
 * to differ from each other. A record without findings gives a section with no rows, so the caller
 * decides whether to show it.
 */
export function DiagnosticsSection({ record }: Pick<SectionProps, 'record'>) {
  const { t } = useTranslation()
  return (
    <PhoneNumberSectionLayout name="smsDiagnostics" title={t('phoneNumbers.detail.sectionSmsDiagnostics')}>
      {record.telnyx_sms_diagnostics?.map(finding => (
        <DetailRow
          key={finding}
          label={<Badge color="orange">{t('phoneNumbers.detail.diagnosticWarning')}</Badge>}
        >
          {finding}
        </DetailRow>
      ))}
    </PhoneNumberSectionLayout>
  )
}

/**
 * The status depends only on the registration date and not on the address. A number can therefore
 * show a full address and still be listed as not registered. Without `e911_information` the
 * address rows remain, but empty.
 */
export function PhoneNumberEmergencySection({ record }: SectionProps) {
  const { t } = useTranslation()
  const emergencyAddress = record.e911_information
  return (
    <PhoneNumberSectionLayout name="e911" title={t('phoneNumbers.detail.sectionE911')}>
      <DetailRow label={t('phoneNumbers.detail.fieldE911Status')}>
        {t(
          record.e911_registered_at ? 'phoneNumbers.list.e911Verified' : 'phoneNumbers.detail.notRegistered',
        )}
      </DetailRow>
      <DetailRow label={t('phoneNumbers.detail.fieldE911Address')}>{emergencyAddress?.address}</DetailRow>
      <DetailRow label={t('phoneNumbers.detail.fieldE911Address2')}>{emergencyAddress?.address_2}</DetailRow>
      <DetailRow label={t('phoneNumbers.detail.fieldE911City')}>{emergencyAddress?.city}</DetailRow>
      <DetailRow label={t('phoneNumbers.detail.fieldE911State')}>{emergencyAddress?.state}</DetailRow>
      <DetailRow label={t('phoneNumbers.detail.fieldE911PostalCode')}>
        {emergencyAddress?.postal_code}
      </DetailRow>
    </PhoneNumberSectionLayout>
  )
}

/** A link to the call statistics of the number. */
export function PhoneNumberMetricsLinkSection({ record: { hepic_url: address } }: SectionProps) {
  // The hook has to come before the early return, because React needs the same hooks in the same
  // order on every render, even when the address of a record appears or goes away. Without a
  // usable address the whole section is left out, heading included.
  const { t } = useTranslation()
  // Other addresses could run code, such as those that begin with `javascript:`.
  if (!address || !/^https?:\/\//i.test(address)) return null
  return (
    <PhoneNumberSectionLayout name="metrics" title={t('phoneNumbers.detail.sectionMetrics')}>
      <DetailRow label={t('phoneNumbers.detail.fieldCallStats')}>
        <a href={address} target="_blank" rel="noopener noreferrer">
          {t('phoneNumbers.detail.callStatsLink')}
        </a>
      </DetailRow>
    </PhoneNumberSectionLayout>
  )
}

/**
 * Both dates are formatted without a check, unlike the optional activation date in the texting
 * section, so this relies on every record having them.
 */
export function PhoneNumberTimestampsSection({ record }: SectionProps) {
  const { t } = useTranslation()
  return (
    <PhoneNumberSectionLayout name="timestamps" title={t('phoneNumbers.detail.sectionTimestamps')}>
      <DetailRow label={t('phoneNumbers.detail.fieldCreatedAt')}>
        {formatDateTime(record.created_at)}
      </DetailRow>
      <DetailRow label={t('phoneNumbers.detail.fieldUpdatedAt')}>
        {formatDateTime(record.updated_at)}
      </DetailRow>
    </PhoneNumberSectionLayout>
  )
}
