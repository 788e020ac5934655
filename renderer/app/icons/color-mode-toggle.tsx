import { Moon, Sun } from 'lucide-react'
import { ButtonVariant, VantriButton } from '@/ui/button/vantri-button'
import { useColorModePreference } from '@/ui/theme/color-mode'
import styles from './icons-page.module.css'

export function ColorModeToggle() {
  const { colorModePreference, setColorMode } = useColorModePreference()
  const isDark =
    colorModePreference === 'system'
      ? matchMedia('(prefers-color-scheme: dark)').matches
      : colorModePreference === 'dark'
  return (
    <VantriButton
      variant={ButtonVariant.Brand_Text}
      size="sm"
      className={styles.toggle}
      leftIcon={isDark ? Sun : Moon}
      onClick={() => setColorMode(isDark ? 'light' : 'dark')}
    >
      {isDark ? 'Light' : 'Dark'} Mode
    </VantriButton>
  )
}
