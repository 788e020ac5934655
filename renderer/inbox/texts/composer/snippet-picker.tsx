import { Settings } from 'lucide-react'
import type { KeyboardEvent, Ref } from 'react'
import { useTranslation } from 'react-i18next'
import { IconButton, IconButtonVariant } from '@/ui/button/icon-button'
import type { ActiveMenuRowState } from '@/ui/menu/active-menu-row'
import type { MenuRowDefinition } from '@/ui/menu/menu-row'
import { MenuRowList } from '@/ui/menu/menu-row-list'
import styles from './snippet-picker.module.css'

interface SnippetPickerProps {
  listId: string
  rows: readonly MenuRowDefinition[]
  active: ActiveMenuRowState
  /** Whether loading the snippets has failed. */
  isError: boolean
  onSelect: (index: number) => void
  onOpenSettings: () => void
  settingsRef: Ref<HTMLButtonElement>
  onSettingsKeyDown: (event: KeyboardEvent) => void
}

/** Lists the found snippets above the text field, which keeps the focus. */
export function SnippetPicker({
  listId,
  rows,
  active,
  isError,
  onSelect,
  onOpenSettings,
  settingsRef,
  onSettingsKeyDown,
}: SnippetPickerProps) {
  const { t } = useTranslation()
  return (
    <div className={styles.picker}>
      <div className={styles.header}>
        {t('chatMenu.label')}
        <IconButton
          ref={settingsRef}
          actionIcon={Settings}
          variant={IconButtonVariant.Default_100}
          size="xs"
          tooltipText={t('chatMenu.settings')}
          onClick={onOpenSettings}
          onKeyDown={onSettingsKeyDown}
        />
      </div>
      {isError ? (
        <p role="alert" className={styles.failure}>
          {t('common.genericError')}
        </p>
      ) : (
        <MenuRowList
          id={listId}
          role="listbox"
          aria-label={t('chatMenu.label')}
          maxHeight={180}
          rows={rows}
          active={active}
          onRowSelect={onSelect}
        />
      )}
    </div>
  )
}
