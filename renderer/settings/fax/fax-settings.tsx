import { useTranslation } from 'react-i18next'
import { changeAppSettings, useAppSetting } from '@/core/settings/stored-settings'
import { SettingsPageBody, SettingsPanel } from '@/ui/card/settings-layout'
import { SettingsToggleCard } from '@/ui/card/settings-toggle-card'

export function FaxSettings() {
  const { t } = useTranslation()
  const includeCoverPage = useAppSetting(settings => settings.fax.includeCoverPage)
  return (
    <SettingsPageBody title={t('baseSettings.fax')}>
      <SettingsPanel>
        <SettingsToggleCard
          label={t('faxSettings.enableFaxCoverPage')}
          isChecked={includeCoverPage}
          onClick={() => changeAppSettings('fax', { includeCoverPage: !includeCoverPage })}
        />
      </SettingsPanel>
    </SettingsPageBody>
  )
}
