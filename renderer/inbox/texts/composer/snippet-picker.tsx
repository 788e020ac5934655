import { Settings } from 'lucide-react'
import type { KeyboardEvent, Ref } from 'react'
import { useTranslation } from 'react-i18next'
import { IconButton, IconButtonVariant } from '@/ui/button/icon-button'
import type { ActiveRow } from '@/ui/menu/active-row'
import type { Row } from '@/ui/menu/row'
import { RowList } from '@/ui/menu/row-list'
import styles from './snippet-picker.module.css'

interface SnippetPickerProps {
  listId: string
  rows: readonly Row[]
  active: ActiveRow
  /** Whether loading the snippets has failed. */
  isError: boolean
  onChoose: (index: number) => void
  onOpenSettings: () => void
  settingsRef: Ref<HTMLButtonElement>
  onSettingsKeyDown: (event: KeyboardEvent) => void
}

/** Shown above the text field, which keeps the focus. */
export function SnippetPicker({
  listId,
  rows,
  active,
  isError,
  onChoose,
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
        <RowList
          id={listId}
          role="listbox"
          aria-label={t('chatMenu.label')}
          maxHeight={180}
          rows={rows}
          active={active}
          onChoose={onChoose}
        />
      )}
    </div>
  )
}
