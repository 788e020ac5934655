/*
 * Shows the region that belongs to the API environment in use, as a flag and a name, with the full
 * name in a tooltip. The region is derived from the environment on each render, so there is
 * nothing here to select or store.
 */
import { useTranslation } from 'react-i18next'
import { getApiEnvironment, getRegionForEnvironment } from '@/core/platform/environment'
import { Tooltip } from '@/ui/button/tooltip'
import { REGION_FLAG_ICONS } from '@/ui/icons/region-flag'
import { ProfileBlockLayout } from './profile-block-layout'
import styles from './profile-settings.module.css'

export function CurrentDataRegionBlock() {
  const { t } = useTranslation()
  return (
    <ProfileBlockLayout id="region" title={t('regionSelector.settingsTitle')}>
      <DataRegionIndicator />
      <p className={styles.note}>
        <i>{t('regionSelector.settingsDescription')}</i>
      </p>
    </ProfileBlockLayout>
  )
}

/** Shows the region in which the connected service stores its data. */
function DataRegionIndicator() {
  const { t } = useTranslation()
  const { flag, fullName, nameKey } = getRegionForEnvironment(getApiEnvironment())
  // The region holds a key for its flag, not a component. The variable needs its capital letter,
  // because JSX takes a lowercase tag for an HTML element.
  const Flag = REGION_FLAG_ICONS[flag]
  return (
    <Tooltip content={fullName} placement="bottom">
      <span className={styles.region}>
        <Flag width={20} height={15} />
        {t(nameKey)}
      </span>
    </Tooltip>
  )
}
