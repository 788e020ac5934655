import { useAtom } from 'jotai'
import { useTranslation } from 'react-i18next'
import { isDesktopApp } from '@/core/platform/platform'
import { useUserSession } from '@/core/session/use-user-session'
import { experimentsAtom } from '@/core/settings/experiments'
import { SettingsPageBody } from '@/ui/card/settings-layout'
import { SettingsToggleCard } from '@/ui/card/settings-toggle-card'
import { CopiedNumberHotkeyPanel } from './copied-number-hotkey-panel'
import { ExperimentPanelLayout } from './experiment-panel-layout'

export function ExperimentSettings() {
  const { t } = useTranslation()
  const isInternal = useUserSession(session => session.isInternalUser)
  return (
    <SettingsPageBody title={t('baseSettings.experiments')}>
      {isInternal && isDesktopApp() && <CopiedNumberHotkeyPanel />}
      <IntegrationsToggle />
    </SettingsPageBody>
  )
}

/** Sets whether the menu contains the section for integrations. */
function IntegrationsToggle() {
  const { t } = useTranslation()
  const [{ integrationsEnabled }, setExperiments] = useAtom(experimentsAtom)
  return (
    <ExperimentPanelLayout title={t('integrationsSettings.title')}>
      <SettingsToggleCard
        label={t('experimentsState.integrations.description')}
        isChecked={integrationsEnabled}
        onClick={() =>
          setExperiments(experiments => ({ ...experiments, integrationsEnabled: !integrationsEnabled }))
        }
      />
    </ExperimentPanelLayout>
  )
}
