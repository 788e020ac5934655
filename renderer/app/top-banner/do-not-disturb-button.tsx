import { ChevronDown, ChevronUp, MinusCircle } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { useIsNarrow } from '@/core/page/window-size'
import { useIsWebPhoneSetUp } from '@/core/settings/app-settings'
import { DoNotDisturbDuration, setDoNotDisturb } from '@/core/settings/do-not-disturb'
import { useAppSetting } from '@/core/settings/stored-settings'
import type { MenuItemDefinition } from '@/ui/menu/anchored-menu'
import { MenuPlacement } from '@/ui/menu/popup'
import { useMenu } from '@/ui/menu/use-menu'
import { useStateChangeAnnouncement } from './change-announcement'
import styles from './do-not-disturb-button.module.css'
import { getDoNotDisturbLabel } from './do-not-disturb-label'

const { INDEFINITE, HALF_HOUR, ONE_HOUR, TWO_HOURS, TOMORROW } = DoNotDisturbDuration

/** Shows and changes whether the web phone rings. Hidden for users without a web phone. */
export function DoNotDisturbButton() {
  return useIsWebPhoneSetUp() && <SplitButton />
}

function SplitButton() {
  const { t } = useTranslation()
  const end = useAppSetting(settings => settings.webPhone.doNotDisturbTimestamp)
  const { title, enabled, subtitle } = getDoNotDisturbLabel(end, t)
  useStateChangeAnnouncement(enabled ? `on until ${end}` : 'off', subtitle ? `${title}, ${subtitle}` : title)

  const items: MenuItemDefinition<DoNotDisturbDuration | undefined>[] = [
    { value: undefined, content: t('webPhone.doNotDisturb.turnOff'), hide: !enabled },
    { value: INDEFINITE, content: t('webPhone.doNotDisturb.indefinite') },
    { value: HALF_HOUR, content: t('webPhone.doNotDisturb.for30Minutes') },
    { value: ONE_HOUR, content: t('webPhone.doNotDisturb.for1Hour') },
    { value: TWO_HOURS, content: t('webPhone.doNotDisturb.for2Hours') },
    { value: TOMORROW, content: t('webPhone.doNotDisturb.untilTomorrow') },
  ]
  const { isOpen, trigger, menu } = useMenu({
    items,
    onSelect: hours => setDoNotDisturb(hours),
    menuOptions: { width: '19.5rem', maxHeight: '70vh', placement: MenuPlacement.BottomRight },
  })
  const isNarrow = useIsNarrow()
  const Chevron = isOpen ? ChevronUp : ChevronDown
  return (
    <div className={styles.control} data-enabled={enabled || undefined}>
      <button
        type="button"
        className={styles.state}
        onClick={() => setDoNotDisturb(enabled ? undefined : INDEFINITE)}
      >
        <MinusCircle size={20} className={styles.icon} aria-hidden />
        <span className={isNarrow ? 'visually-hidden' : styles.texts}>
          <span className={styles.title}>{title}</span>
          {subtitle && <span className={styles.subtitle}>{subtitle}</span>}
        </span>
      </button>
      <button
        type="button"
        className={styles.options}
        aria-label={t('webPhone.doNotDisturb.optionsLabel')}
        {...trigger}
      >
        <Chevron size={16} aria-hidden />
      </button>
      {menu}
    </div>
  )
}
