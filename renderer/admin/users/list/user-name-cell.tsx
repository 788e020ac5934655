import { BadgeCheck, Crown } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { Link, useLocation, useParams } from 'react-router'
import type { UserAccount } from '@/core/service/users'
import { getUserFullName } from '../user-name'
import styles from './user-name-cell.module.css'

/** Links to the user's details, and marks staff of the service. */
export function UserNameCell({ user }: { user: UserAccount }) {
  const { t } = useTranslation()
  const { search } = useLocation()
  const { userId } = useParams()
  return (
    <span className={styles.cell}>
      <Link
        to={{ pathname: `/admin/users/${user.id}`, search }}
        aria-current={userId === String(user.id) || undefined}
        className={styles.name}
      >
        {getUserFullName(user) || t('users.list.unnamedUser')}
      </Link>
      {user.is_superuser ? (
        <Crown size={14} role="img" aria-label={t('users.list.superuser')} className={styles.superuser} />
      ) : (
        user.is_staff && (
          <BadgeCheck size={14} role="img" aria-label={t('users.list.staffUser')} className={styles.staff} />
        )
      )}
    </span>
  )
}
