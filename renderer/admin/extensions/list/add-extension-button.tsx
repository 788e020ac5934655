import { Plus } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { ExtensionType } from '@/core/service/extension-records'
import { VantriButton } from '@/ui/button/vantri-button'
import { MenuButton } from '@/ui/menu/menu-button'
import { EXTENSION_KINDS, type ExtensionView, getFormPath } from '../extension-kinds'

interface AddExtensionButtonProps {
  view: ExtensionView
  /** Nobody else adds lines. */
  isStaff: boolean
}

/** Leads to the form of a new one: of the list's kind, or of any. */
export function AddExtensionButton({ view, isStaff }: AddExtensionButtonProps) {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const open = (type: ExtensionType) => navigate(getFormPath(type, 'new'))
  const offered = EXTENSION_KINDS.filter(
    kind => (view === 'all' || kind.view === view) && (isStaff || kind.type !== ExtensionType.Line),
  )
  const [only] = offered
  if (view === 'all') {
    return (
      <MenuButton
        label={t('extensions.createOptions.add')}
        leftIcon={Plus}
        selectedIndex={-1}
        menuOptions={{ width: 'max-content' }}
        items={offered.map(({ type, addLabel }) => ({ value: type, content: t(addLabel) }))}
        onSelect={open}
      />
    )
  }
  return (
    only && (
      <VantriButton leftIcon={Plus} onClick={() => open(only.type)}>
        {t(only.addLabel)}
      </VantriButton>
    )
  )
}
