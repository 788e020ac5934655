import { useTranslation } from 'react-i18next'
import { useCanSwitchPbx } from '@/core/records/user-pbxes'
import { useUserSession } from '@/core/session/use-user-session'
import { TextButton } from '@/ui/button/text-button'
import { setModalState } from '@/ui/dialog/modal-state'
import { ProfileBlock } from './profile-block'

export function CurrentPbxBlock() {
  const { t } = useTranslation()
  const pbxName = useUserSession(session => session.pbx?.name)
  const canSwitchPbx = useCanSwitchPbx()
  return (
    <ProfileBlock id="pbx" title={t('profileSettings.pbxName')}>
      <p>{pbxName}</p>
      {canSwitchPbx && (
        <TextButton onLinkClick={() => setModalState('switchPbxModal', { open: true })}>
          {t('profileSettings.switchPbx')}
        </TextButton>
      )}
    </ProfileBlock>
  )
}
