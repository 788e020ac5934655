/*
 * Shows the name of the PBX in the current session and, if the user can switch, a button that
 * opens the modal for it.
 */
import { useTranslation } from 'react-i18next'
import { useCanSwitchPbx } from '@/core/records/user-pbxes'
import { useUserSession } from '@/core/session/use-user-session'
import { TextButton } from '@/ui/button/text-button'
import { setModalState } from '@/ui/dialog/modal-state'
import { ProfileBlockLayout } from './profile-block-layout'

export function CurrentPbxBlock() {
  const { t } = useTranslation()
  // Gives undefined if the session has no PBX. The paragraph is then empty, but the block keeps
  // its heading.
  const pbxName = useUserSession(session => session.pbx?.name)
  const canSwitchPbx = useCanSwitchPbx()
  return (
    <ProfileBlockLayout id="pbx" title={t('profileSettings.pbxName')}>
      <p>{pbxName}</p>
      {canSwitchPbx && (
        <TextButton onLinkClick={() => setModalState('switchPbxModal', { open: true })}>
          {t('profileSettings.switchPbx')}
        </TextButton>
      )}
    </ProfileBlockLayout>
  )
}
