/*
 * Lets the user choose the color mode from a dropdown. The preference is read and changed through
 * `useColorModePreference`, so the block holds no state of its own.
 */
import { useTranslation } from 'react-i18next'
import { TextButtonVariant } from '@/ui/button/text-button'
import { DropdownSelectButton } from '@/ui/select/dropdown-select-button'
import { useColorModePreference } from '@/ui/theme/color-mode'
import { ProfileBlockLayout } from './profile-block-layout'

/**
 * The order is that of the menu, and `selectedIndex` is a position in this array, so 'system'
 * gives 2. Each value is also the last part of a translation key.
 */
const MODES = ['light', 'dark', 'system'] as const

export function ColorModeBlock() {
  const { t } = useTranslation()
  const { colorModePreference, setColorMode } = useColorModePreference()
  return (
    <ProfileBlockLayout id="dark-mode" title={t('profileSettings.darkMode')} titleId="dark-mode-title">
      <DropdownSelectButton
        variant={TextButtonVariant.Gray_1300}
        labelledBy="dark-mode-title"
        items={MODES.map(mode => ({ value: mode, content: t(`profileSettings.darkModeOptions.${mode}`) }))}
        selectedIndex={MODES.indexOf(colorModePreference)}
        onSelect={setColorMode}
        menuOptions={{ width: '14rem' }}
      />
    </ProfileBlockLayout>
  )
}
