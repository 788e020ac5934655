import { Plus } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { ExtensionType } from '@/core/service/extension-records'
import { VantriButton } from '@/ui/button/vantri-button'
import { MenuButton } from '@/ui/menu/menu-button'
import { EXTENSION_KINDS, type ExtensionListViewId, getExtensionFormPath } from '../extension-kinds'

interface AddExtensionButtonProps {
  view: ExtensionListViewId
  /** Only staff can add lines. */
  isStaff: boolean
}

/** Opens the form for a new extension. In the list of all extensions, a menu offers the kinds. */
export function AddExtensionButton({ view, isStaff }: AddExtensionButtonProps) {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const openForm = (type: ExtensionType) => navigate(getExtensionFormPath(type, 'new'))
  const kinds = EXTENSION_KINDS.filter(
    kind => (view === 'all' || kind.view === view) && (isStaff || kind.type !== ExtensionType.Line),
  )
  const [onlyKind] = kinds
  if (view === 'all') {
    return (
      <MenuButton
        label={t('extensions.createOptions.add')}
        leftIcon={Plus}
        selectedIndex={-1}
        menuOptions={{ width: 'max-content' }}
        items={kinds.map(({ type, addLabel }) => ({ value: type, content: t(addLabel) }))}
        onSelect={openForm}
      />
    )
  }
  return (
    onlyKind && (
      <VantriButton leftIcon={Plus} onClick={() => openForm(onlyKind.type)}>
        {t(onlyKind.addLabel)}
      </VantriButton>
    )
  )
}
