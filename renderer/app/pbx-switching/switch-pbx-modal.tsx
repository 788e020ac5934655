import { useTranslation } from 'react-i18next'
import { ModalDialog } from '@/ui/dialog/modal-dialog'
import { setModalState, useModalState } from '@/ui/dialog/modal-state'
import { PbxPicker } from '../pbx-choice/pbx-picker'
import { usePbxSwitcher } from './use-pbx-switcher'

/** The choice of another PBX as a dialog, for menus and settings. */
export function SwitchPbxModal() {
  const { t } = useTranslation()
  const { open } = useModalState('switchPbxModal')
  const close = () => setModalState('switchPbxModal', { open: false })
  const { currentPbx, handleSelect } = usePbxSwitcher(close)
  return (
    <ModalDialog open={open} onClose={close} title={t('pbxPicker.switchPbx')}>
      <PbxPicker currentPbxId={currentPbx?.id} onSelect={handleSelect} />
    </ModalDialog>
  )
}
