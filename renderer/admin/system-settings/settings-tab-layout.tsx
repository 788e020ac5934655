import type { FormEvent, ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { VantriButton } from '@/ui/button/vantri-button'
import type { RecordFormState } from '@/ui/fields/record-form'
import { getTabId, getTabPanelId } from '@/ui/tabs/tab-list'
import styles from './system-settings.module.css'

export interface CommonSettingsTabProps {
  tabsId: string
  isSelected: boolean
}

interface SettingsTabLayoutProps extends CommonSettingsTabProps {
  name: 'general' | 'defaults' | 'recording'
  form: Pick<RecordFormState<object>, 'id' | 'hasChanges' | 'isSaving'>
  onSubmit: () => void
  children: ReactNode
}

/** A tab panel with its own form and save button. */
export function SettingsTabLayout({
  tabsId,
  isSelected,
  name,
  form,
  onSubmit,
  children,
}: SettingsTabLayoutProps) {
  const { t } = useTranslation()
  const submit = (event: FormEvent) => {
    event.preventDefault()
    if (form.hasChanges) onSubmit()
  }
  return (
    <div
      role="tabpanel"
      id={getTabPanelId(tabsId, name)}
      aria-labelledby={getTabId(tabsId, name)}
      hidden={!isSelected}
    >
      <form id={form.id} className={styles.tab} noValidate onSubmit={submit}>
        {children}
        <footer className={styles.footer}>
          <VantriButton type="submit" disabled={!form.hasChanges} isLoading={form.isSaving}>
            {t('systemSettings.common.save')}
          </VantriButton>
          <p role="status" className={styles.unsaved}>
            {form.hasChanges && t('systemSettings.common.unsavedChanges')}
          </p>
        </footer>
      </form>
    </div>
  )
}
