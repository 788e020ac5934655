/*
 * Shows the avatar, name, username and email of the signed-in user, and opens the form for editing
 * the name. `MyProfileBlock` takes the user from the session, and `SignedInProfile` loads the
 * account for that id. The list of facts switches to the loaded account, while the avatar and the
 * name below it keep to the session, so a saved name has to reach both.
 */
import { useQuery } from '@tanstack/react-query'
import { Pencil } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import type { Id } from '@/core/service/route'
import type { SessionUser } from '@/core/session/jwt'
import { useUserSession } from '@/core/session/use-user-session'
import { InitialsAvatar } from '@/ui/avatar/initials-avatar'
import { Tooltip } from '@/ui/button/tooltip'
import { EditMyProfileForm } from './edit-my-profile-form'
import { myProfileQuery } from './my-profile'
import styles from './my-profile-block.module.css'
import { ProfileBlockLayout } from './profile-block-layout'

export function MyProfileBlock() {
  const user = useUserSession(session => session.sessionUser)
  // Without an id there is no account to load or edit, so only an avatar without a name appears.
  // The separate component keeps the query out of this case, since a hook cannot be called
  // conditionally.
  return user?.id === undefined ? <InitialsAvatar /> : <SignedInProfile user={user} userId={user.id} />
}

function SignedInProfile({ user, userId }: { user: SessionUser; userId: Id }) {
  const { t } = useTranslation()
  const [isEditing, setIsEditing] = useState(false)
  // The data from the sign-in is shown until the service responds.
  const { data: profile = user } = useQuery(myProfileQuery(userId))
  // A value can be null, undefined or an empty string, depending on its source. All of these, and
  // text that is blank after trimming, are shown as a dash below.
  const facts = [
    { label: t('profileSettings.name'), value: joinName(profile) },
    { label: t('profileSettings.username'), value: profile.username },
    { label: t('profileSettings.email'), value: profile.email },
  ]
  return (
    <>
      <div className={styles.person}>
        <Tooltip content={t('profileSettings.editProfile')} isDescription={false}>
          <button type="button" className={styles.edit} onClick={() => setIsEditing(true)}>
            <span className="visually-hidden">{t('profileSettings.editProfile')}</span>
            <InitialsAvatar firstName={user.first_name} lastName={user.last_name} />
            <span className={styles.pencil}>
              <Pencil size={14} aria-hidden />
            </span>
          </button>
        </Tooltip>
        <p className={styles.name}>{joinName(user)}</p>
      </div>
      <ProfileBlockLayout id="my-profile" title={t('profileSettings.myProfile')}>
        <dl className={styles.facts}>
          {facts.map(({ label, value }) => (
            <div key={label}>
              <dt>{label}</dt>
              <dd>{value?.trim() || '—'}</dd>
            </div>
          ))}
        </dl>
      </ProfileBlockLayout>
      <EditMyProfileForm userId={userId} open={isEditing} onClose={() => setIsEditing(false)} />
    </>
  )
}

/**
 * Leaves out missing and empty parts, so that no stray space remains: 'Anna' with an empty last
 * name gives 'Anna', and two missing names give an empty string.
 */
function joinName({ first_name, last_name }: SessionUser): string {
  return [first_name, last_name].filter(Boolean).join(' ')
}
