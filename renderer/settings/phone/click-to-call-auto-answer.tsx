import { useTranslation } from 'react-i18next'
import { changeAppSettings, useAppSetting } from '@/core/settings/stored-settings'
import { SettingsToggleCard } from '@/ui/card/settings-toggle-card'

/** Sets whether the desk phone answers automatically when it is used to place a call. */
export function ClickToCallAutoAnswerSetting() {
  const { t } = useTranslation()
  const shouldAutoAnswer = useAppSetting(settings => settings.clickToCall.shouldAutoAnswer)
  return (
    <SettingsToggleCard
      label={t('phoneSettings.autoAnswer')}
      isChecked={shouldAutoAnswer}
      onClick={() => changeAppSettings('clickToCall', { shouldAutoAnswer: !shouldAutoAnswer })}
    />
  )
}
