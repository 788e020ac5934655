/*
 * Shows the current region on a menu button, and switches to another one by saving it, clearing
 * the session and reloading. The region is read from the saved environment during rendering and
 * isn't held in state, so the reload is what makes a new choice visible. The only state is whether
 * the menu is open, which turns the arrow.
 */
import { ChevronDown, ChevronUp, Info } from 'lucide-react'
import { useId, useState } from 'react'
import { useTranslation } from 'react-i18next'
import {
  DATA_REGIONS,
  type DataRegionDetails,
  getApiEnvironment,
  setApiEnvironment,
} from '@/core/platform/environment'
import { useAuthentication } from '@/core/session/use-authentication'
import { IconButton, IconButtonVariant } from '@/ui/button/icon-button'
import { ButtonVariant } from '@/ui/button/vantri-button'
import { REGION_FLAG_ICONS } from '@/ui/icons/region-flag'
import { MenuButton } from '@/ui/menu/menu-button'
import { MenuListItem } from '@/ui/menu/menu-list-item'
import { MenuPlacement } from '@/ui/menu/popup'
import styles from './region-selector.module.css'

/** Selects the region of the service for the next sign-in. Each region has its own service, so the page reloads. */
export function RegionSelector() {
  const { t } = useTranslation()
  const { clearAllAuthenticationData } = useAuthentication()
  const [isOpen, setIsOpen] = useState(false)
  // Connects the info button with the hidden text below. Screen readers can use a hidden element
  // as a description, so they get the text without the tooltip being open.
  const infoId = useId()
  // Services for development have no region, so the first one is shown.
  const current =
    DATA_REGIONS.find(({ environment }) => environment === getApiEnvironment()) ?? DATA_REGIONS[0]
  const selectRegion = (region: DataRegionDetails) => {
    // Comparing the objects is enough, because both come from `DATA_REGIONS`. If the first region
    // only stands in for a development service, choosing it keeps that service.
    if (region === current) return
    // The environment must be saved and the session cleared before the reload, because the new
    // page starts from what is stored. Otherwise it could use the old region, or the session of
    // one region with the service of another.
    setApiEnvironment(region.environment)
    clearAllAuthenticationData()
    location.reload()
  }
  return (
    <div className={styles.selector}>
      <MenuButton
        variant={ButtonVariant.Login}
        label={current.abbreviation}
        leftIcon={REGION_FLAG_ICONS[current.flag]}
        rightIcon={isOpen ? ChevronUp : ChevronDown}
        selectedIndex={DATA_REGIONS.indexOf(current)}
        items={DATA_REGIONS.map(region => {
          // The capital letter matters: JSX would take a lowercase name for an HTML element.
          const Flag = REGION_FLAG_ICONS[region.flag]
          const name = t(region.nameKey)
          return {
            value: region,
            content: <MenuListItem leftContent={<Flag className={styles.flag} />} primaryText={name} />,
          }
        })}
        onSelect={selectRegion}
        onMenuOpenChange={setIsOpen}
        menuOptions={{ width: '12rem', placement: MenuPlacement.BottomRight }}
      />
      <IconButton
        actionIcon={Info}
        variant={IconButtonVariant.Default_000}
        size="sm"
        ariaLabel={t('regionSelector.regionInfoLabel')}
        tooltipText={t('regionSelector.regionInfoTooltip')}
        tooltipPlacement="bottom"
        aria-describedby={infoId}
      />
      <span id={infoId} hidden>
        {t('regionSelector.regionInfoTooltip')}
      </span>
    </div>
  )
}
