import type { TFunction } from 'i18next'
import { useTranslation } from 'react-i18next'
import { generatePath, Link } from 'react-router'
import { showErrorToast, showSuccessToast } from '@/core/announcements/toasts'
import { AppRoute } from '@/core/page/app-route'
import type { PhoneNumberRecord } from '@/core/service/phone-numbers'
import { IconButtonVariant } from '@/ui/button/icon-button'
import { CopyButton } from '@/ui/copy/copy-button'
import type { RecordColumn } from '@/ui/list/record-table'
import { Badge, PhoneNumberStatusBadge, PhoneNumberTypeBadge } from '../number-badges'
import { formatDateOrDash, formatPhoneNumberNationalIfUs } from '../number-formats'
import styles from './numbers-list.module.css'

export function getPhoneNumberPath({ id }: PhoneNumberRecord): string {
  return generatePath(AppRoute.PHONE_NUMBER_DETAIL, { phoneNumberId: String(id) })
}

export function createPhoneNumberColumns(t: TFunction): RecordColumn<PhoneNumberRecord>[] {
  return [
    {
      key: 'name',
      label: t('phoneNumbers.list.columnName'),
      width: 'minmax(10rem, 1.6fr)',
      sortField: 'name',
      render: record => (
        <>
          <Link
            to={getPhoneNumberPath(record)}
            aria-label={record.name ? undefined : formatPhoneNumberNationalIfUs(record.number)}
          >
            {record.name || '—'}
          </Link>
          <p className={styles.line}>
            Status: <PhoneNumberStatusBadge status={record.status} />
          </p>
          <p className={styles.line}>
            Type: <PhoneNumberTypeBadge type={record.type} />
          </p>
        </>
      ),
    },
    {
      key: 'number',
      label: t('phoneNumbers.list.columnNumber'),
      width: 'minmax(10rem, 1.2fr)',
      sortField: 'number',
      render: ({ number }) => <NumberCell number={number} />,
    },
    {
      key: 'extension',
      label: t('phoneNumbers.list.columnExtension'),
      width: 'minmax(6rem, 0.8fr)',
      sortField: 'call_endpoint',
      render: ({ extension, call_endpoint }) => extension?.number || call_endpoint || '—',
    },
    {
      key: 'callerId',
      label: t('phoneNumbers.list.columnCallerId'),
      width: 'minmax(7rem, 1fr)',
      sortField: 'caller_identification',
      render: ({ caller_identification }) => formatPhoneNumberNationalIfUs(caller_identification) || '—',
    },
    {
      key: 'tollFree',
      label: t('phoneNumbers.list.columnTollFree'),
      width: '6rem',
      sortField: 'toll_free',
      render: ({ toll_free }) =>
        toll_free ? (
          <Badge color="green">{t('phoneNumbers.list.yes')}</Badge>
        ) : (
          <span className={styles.muted}>{t('phoneNumbers.list.no')}</span>
        ),
    },
    {
      key: 'sms',
      label: t('phoneNumbers.list.columnSms'),
      width: '4.5rem',
      render: ({ sms_activated_at }) =>
        sms_activated_at ? (
          <Badge color="green">{t('phoneNumbers.list.smsActive')}</Badge>
        ) : (
          <span className={styles.muted}>{t('phoneNumbers.list.no')}</span>
        ),
    },
    {
      key: 'providers',
      label: t('phoneNumbers.list.columnProviders'),
      width: 'minmax(8.5rem, 1fr)',
      render: ({ voice_provider, sms_provider, e911_registered_at }) => (
        <>
          <p className={styles.line}>Vavov: {voice_provider || '—'}</p>
          <p className={styles.line}>SMS: {sms_provider || '—'}</p>
          <p className={styles.line}>
            e911:{' '}
            {e911_registered_at ? <Badge color="green">{t('phoneNumbers.list.e911Verified')}</Badge> : '—'}
          </p>
        </>
      ),
    },
    {
      key: 'updated',
      label: t('phoneNumbers.list.columnUpdated'),
      width: '6.5rem',
      render: ({ updated_at }) => formatDateOrDash(updated_at),
    },
  ]
}

function NumberCell({ number }: { number: string }) {
  const { t } = useTranslation()
  return (
    <span className={styles.number}>
      {/* A click on the number doesn't open the row, so that the number can be selected as text. */}
      <span role="none" onClick={event => event.stopPropagation()}>
        {formatPhoneNumberNationalIfUs(number)}
      </span>
      <CopyButton
        value={number}
        size="sm"
        variant={IconButtonVariant.Default_100}
        copyAriaLabel={t('phoneNumbers.list.copyNumber')}
        recordName={formatPhoneNumberNationalIfUs(number)}
        copiedAriaLabel={t('phoneNumbers.list.toast.copied')}
        onCopied={() => showSuccessToast({ message: t('phoneNumbers.list.toast.copied') })}
        onCopyError={() => showErrorToast({ message: t('phoneNumbers.list.toast.copyFailed') })}
      />
    </span>
  )
}
