import { useQuery } from '@tanstack/react-query'
import { useId, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { getRefetchIntervalIfFailed } from '@/core/cache/query-client'
import type { SystemSettings } from '@/core/service/system-settings'
import { useUserSession } from '@/core/session/use-user-session'
import { systemSettingsQuery } from '@/core/settings/system-settings'
import { UnsavedChangesDialog } from '@/ui/dialog/unsaved-changes-dialog'
import { useUnsavedChangesGuard } from '@/ui/fields/use-unsaved-changes-guard'
import { QueryContent } from '@/ui/placeholder/query-content'
import { TabList } from '@/ui/tabs/tab-list'
import { DefaultSettingsTab, useDefaultSettingsForm } from './defaults-tab'
import { GeneralSettingsTab, useGeneralSettingsForm } from './general-tab'
import { RecordingSettingsTab, useRecordingSettingsForm } from './recording-tab'
import styles from './system-settings.module.css'

/** The settings that apply to the whole PBX. */
export function SystemSettingsPage() {
  const pbxId = useUserSession(session => session.pbxId)
  return pbxId !== undefined && <SystemSettingsLoader pbxId={pbxId} />
}

function SystemSettingsLoader({ pbxId }: { pbxId: number }) {
  const { t } = useTranslation()
  const settings = useQuery({
    ...systemSettingsQuery(pbxId),
    refetchOnMount: 'always',
    refetchInterval: getRefetchIntervalIfFailed,
  })
  return (
    <QueryContent query={settings} errorTitle={t('systemSettings.error.loadFailed')}>
      {data => <SettingsTabs pbxId={pbxId} settings={data} />}
    </QueryContent>
  )
}

const TABS = ['general', 'defaults', 'recording'] as const

interface SettingsTabsProps {
  pbxId: number
  settings: SystemSettings
}

function SettingsTabs({ pbxId, settings }: SettingsTabsProps) {
  const { t } = useTranslation()
  const id = useId()
  const [selectedTab, setSelectedTab] = useState<(typeof TABS)[number]>('general')
  // The forms are created here, so that unsaved changes remain when the user switches tabs.
  const general = useGeneralSettingsForm(pbxId, settings)
  const defaults = useDefaultSettingsForm(pbxId, settings)
  const recording = useRecordingSettingsForm(pbxId, settings)
  const { blocker } = useUnsavedChangesGuard(
    [general, defaults, recording].some(({ hasChanges }) => hasChanges),
  )
  return (
    <div className={styles.page}>
      <h2>{t('systemSettings.title')}</h2>
      <TabList
        {...{ id, selectedTab }}
        label={t('systemSettings.title')}
        tabs={TABS}
        onSelect={setSelectedTab}
        renderTab={tab => t(`systemSettings.tabs.${tab}`)}
      />
      <GeneralSettingsTab
        tabsId={id}
        isSelected={selectedTab === 'general'}
        form={general}
        settings={settings}
      />
      <DefaultSettingsTab
        tabsId={id}
        isSelected={selectedTab === 'defaults'}
        form={defaults}
        pbxId={pbxId}
        settings={settings}
      />
      <RecordingSettingsTab tabsId={id} isSelected={selectedTab === 'recording'} form={recording} />
      <UnsavedChangesDialog blocker={blocker} />
    </div>
  )
}
