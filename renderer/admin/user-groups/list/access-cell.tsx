import { Check, X } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import type { CallPermissionState } from '@/core/service/user-groups'
import styles from './access-cell.module.css'

interface AccessCellProps {
  label: string
  access: CallPermissionState
}

/** Shows whether the members may make one kind of call. */
export function AccessCell({ label, access }: AccessCellProps) {
  const { t } = useTranslation()
  if (access === 2) return <span className={styles.pin}>{t('userGroups.common.pin')}</span>
  const status = t(access === 1 ? 'userGroups.common.yes' : 'userGroups.common.no')
  const Icon = access === 1 ? Check : X
  return (
    <span
      role="img"
      aria-label={t('userGroups.list.accessAria', { label, status })}
      className={access === 1 ? styles.yes : styles.no}
    >
      <Icon size={14} strokeWidth={3} aria-hidden />
    </span>
  )
}
