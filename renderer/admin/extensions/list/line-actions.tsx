import { ChevronDown } from 'lucide-react'
import { useState, useSyncExternalStore } from 'react'
import { useTranslation } from 'react-i18next'
import type { Extension } from '@/core/service/extensions'
import { isSuperuser } from '@/core/session/roles'
import { useUserSession } from '@/core/session/use-user-state'
import { ButtonVariant } from '@/ui/button/vantri-button'
import { MenuButton } from '@/ui/menu/menu-button'
import type { RowSelection } from '@/ui/record-list/row-selection'
import { BulkActiveDialog } from '../actions/bulk-active-dialog'
import { MassEditSheet } from '../actions/mass-edit-sheet'

interface LineActionsProps {
  pbxId: number
  /** Those that the page has loaded. */
  lines: readonly Extension[]
  selection: RowSelection<Extension>
}

/** What staff do with many lines at once. */
export function LineActions({ pbxId, lines, selection }: LineActionsProps) {
  const { t } = useTranslation()
  const canEditMany = useUserSession(session => isSuperuser(session.userRoles))
  // One tick more draws nothing here.
  const hasSelected = useSyncExternalStore(selection.watch, () => selection.entries.length > 0)
  const [chosen, setChosen] = useState<'activate' | 'deactivate' | 'massEdit'>()
  const close = () => setChosen(undefined)
  return (
    <>
      <MenuButton
        label={t('extensions.common.actions')}
        variant={ButtonVariant.Default_200}
        rightIcon={ChevronDown}
        selectedIndex={-1}
        menuOptions={{ width: 'max-content' }}
        items={[
          { value: 'activate' as const, content: t('extensions.list.activateAll') },
          { value: 'deactivate' as const, content: t('extensions.list.deactivateAll') },
          {
            value: 'massEdit' as const,
            content: t('extensions.list.massEdit'),
            hide: !canEditMany,
            clickDisabled: !hasSelected,
          },
        ]}
        onSelect={setChosen}
      />
      <BulkActiveDialog
        pbxId={pbxId}
        lines={lines}
        target={chosen === 'activate' || chosen === 'deactivate' ? chosen === 'activate' : undefined}
        onClose={close}
      />
      <MassEditSheet
        pbxId={pbxId}
        selection={selection}
        open={canEditMany && chosen === 'massEdit'}
        onClose={close}
      />
    </>
  )
}
