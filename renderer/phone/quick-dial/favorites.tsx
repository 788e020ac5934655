import { Settings } from 'lucide-react'
import { useCallback, useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { AppRoute } from '@/core/page/app-route'
import { useUserSession } from '@/core/session/use-user-session'
import { useSpeedDials } from '@/core/settings/speed-dials'
import { useTrackedLinesAndLots } from '@/core/settings/tracked-lines-and-lots'
import { IconButton, IconButtonVariant } from '@/ui/button/icon-button'
import { TextButton, TextButtonVariant } from '@/ui/button/text-button'
import { GroupedScrollingList } from '@/ui/list/grouped-scrolling-list'
import { LineRow, type StoredTrackedLine } from './line-row'
import { QuickDialParkingLotRow, type StoredTrackedParkingLot } from './parking-lot-row'
import styles from './quick-dial.module.css'
import { type SpeedDial, SpeedDialRow } from './speed-dial-row'

type Favorite =
  | { kind: 'parkingSpots'; lot: StoredTrackedParkingLot }
  | { kind: 'lineExtensions'; line: StoredTrackedLine }
  | { kind: 'speedDial'; speedDial: SpeedDial }
  | { kind: 'empty'; group: Group }

type Group = 'parkingSpots' | 'lineExtensions' | 'speedDial'

/** Labels of the links to the settings in empty groups. */
const SETTINGS_LINKS = {
  parkingSpots: 'quickDialListItem.button.webPhoneSettings',
  lineExtensions: 'quickDialListItem.button.configurePresence',
  speedDial: 'quickDialListItem.button.configureSpeedDial',
} as const

/** Shows the favorites from the phone settings. */
export function QuickDialFavoriteList() {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const openSettings = useCallback(() => navigate(`${AppRoute.SETTINGS}/phone`), [navigate])
  const buildRow = useCallback(
    (_index: number, favorite: Favorite) => <FavoriteRow {...{ favorite, openSettings }} />,
    [openSettings],
  )
  return (
    <GroupedScrollingList
      className={styles.list}
      groups={useFavorites()}
      getItemKey={getKey}
      onBuildItemContent={buildRow}
      itemSpacing="0.25rem"
      showLoaderFooter={false}
      buildHeadingAction={group => (
        <IconButton
          size="xs"
          variant={IconButtonVariant.Default_100}
          actionIcon={Settings}
          ariaLabel={t('quickDialView.phoneSettingsFor', { group })}
          onClick={openSettings}
        />
      )}
    />
  )
}

function useFavorites(): ReadonlyMap<string, Favorite[]> {
  const { t } = useTranslation()
  const { parkingLots, extensions } = useTrackedLinesAndLots(useUserSession(session => session.pbxId))
  const speedDials = useSpeedDials()
  return useMemo(() => {
    const groups: Record<Group, Favorite[]> = {
      parkingSpots: parkingLots.map(lot => ({ kind: 'parkingSpots', lot })),
      lineExtensions: extensions.map(line => ({ kind: 'lineExtensions', line })),
      speedDial: [...speedDials.values()].map(speedDial => ({ kind: 'speedDial', speedDial })),
    }
    const names: Group[] = ['parkingSpots', 'lineExtensions', 'speedDial']
    return new Map(
      names.map(group => [
        t(`quickDialView.groupName.${group}`),
        groups[group].length > 0 ? groups[group] : [{ kind: 'empty', group }],
      ]),
    )
  }, [t, parkingLots, extensions, speedDials])
}

function getKey(favorite: Favorite): string {
  switch (favorite.kind) {
    case 'parkingSpots':
      return `lot ${favorite.lot.id}`
    case 'lineExtensions':
      return `line ${favorite.line.id}`
    case 'speedDial':
      return `speed dial ${favorite.speedDial.id}`
    case 'empty':
      return `empty ${favorite.group}`
  }
}

function FavoriteRow({ favorite, openSettings }: { favorite: Favorite; openSettings: () => void }) {
  const { t } = useTranslation()
  switch (favorite.kind) {
    case 'parkingSpots':
      return <QuickDialParkingLotRow lot={favorite.lot} />
    case 'lineExtensions':
      return <LineRow line={favorite.line} />
    case 'speedDial':
      return <SpeedDialRow speedDial={favorite.speedDial} />
    case 'empty':
      return (
        <div className={styles.empty}>
          <p>{t(`quickDialListItem.empty.${favorite.group}`)}</p>
          <TextButton variant={TextButtonVariant.Info} onLinkClick={openSettings}>
            {t(SETTINGS_LINKS[favorite.group])}
          </TextButton>
        </div>
      )
  }
}
