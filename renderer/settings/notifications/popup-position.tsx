import { useId } from 'react'
import { useTranslation } from 'react-i18next'
import { changeAppSettings, useAppSetting } from '@/core/settings/stored-settings'
import { Radio, RadioGroup } from '@/ui/fields/radio'
import styles from './popup-position.module.css'

const CORNERS = ['topLeft', 'topRight', 'bottomLeft', 'bottomRight'] as const

/** Selects the corner of the screen in which the popup appears. */
export function PopupPositionSetting() {
  const { t } = useTranslation()
  const titleId = useId()
  const position = useAppSetting(settings => settings.popup.position)
  const selectPosition = (value: string) => {
    const corner = CORNERS.find(name => name === value)
    if (corner) changeAppSettings('popup', { position: corner })
  }
  return (
    <div className={styles.block}>
      <h4 id={titleId}>{t('notificationSettings.popupPosition.title')}</h4>
      <RadioGroup
        aria-labelledby={titleId}
        className={styles.corners}
        value={position}
        onValueChange={selectPosition}
      >
        {CORNERS.map(corner => (
          <Radio key={corner} value={corner} className={styles.corner}>
            {t(`notificationSettings.popupPosition.${corner}`)}
          </Radio>
        ))}
      </RadioGroup>
    </div>
  )
}
