import { useTranslation } from 'react-i18next'
import { ModalDialog } from '@/ui/dialog/modal-dialog'
import { setModalState, useModalState } from '@/ui/dialog/modal-state'
import { PbxPicker } from '../pbx-choice/pbx-picker'
import { usePbxSwitcher } from './use-pbx-switcher'

const close = () => setModalState('switchPbxModal', { open: false })

/** A dialog to switch the PBX, opened from menus and settings. */
export function SwitchPbxModal() {
  const { t } = useTranslation()
  const { open } = useModalState('switchPbxModal')
  return (
    <ModalDialog open={open} onClose={close} title={t('pbxPicker.switchPbx')}>
      <PbxSelection />
    </ModalDialog>
  )
}

function PbxSelection() {
  const { currentPbx, handleSelect } = usePbxSwitcher(close)
  return <PbxPicker currentPbxId={currentPbx?.id} onSelect={handleSelect} />
}
