/*
 * Renders three lists of favorites through the same `FavoriteList`, after reducing the stored
 * records to an id, a name and, for speed dials, a number. Adding and editing open a modal through
 * `setModalState`, while removal calls the matching function directly. Parking spots and
 * extensions are read and removed for the PBX given by `pbxId`; speed dials are handled without
 * it.
 */
import { useTranslation } from 'react-i18next'
import { removeSpeedDial, useSpeedDials } from '@/core/settings/speed-dials'
import {
  createTrackedLinesAndLotsActions,
  useTrackedLinesAndLots,
} from '@/core/settings/tracked-lines-and-lots'
import { setModalState } from '@/ui/dialog/modal-state'
import { FavoriteList } from './favorite-list'
import { TitledPanel } from './titled-panel'

const MAX_PARKING_SPOTS = 5
const MAX_EXTENSIONS = 10
/**
 * Also goes into the title of the list, so that the number shown there and the limit passed to the
 * list stay the same.
 */
const MAX_SPEED_DIALS = 50

/** Selects the parking spots, extensions and speed dials that the web phone shows beside its dial pad. */
export function QuickDialFavoritesSettings({ pbxId }: { pbxId: number }) {
  const { t } = useTranslation()
  // A parking spot shows its default label in parentheses only if there is one and it differs. The
  // label 'Front' with the default 'Spot 1' becomes 'Front (Spot 1)', while two equal labels give
  // just 'Front'.
  const { parkingLots, extensions } = useTrackedLinesAndLots(pbxId)
  const speedDials = useSpeedDials()
  const { removeParkingLot, removeTrackedExtension } = createTrackedLinesAndLotsActions(pbxId)
  return (
    <TitledPanel id="presence" title={t('phoneSettings.presence')}>
      <p>{t('phoneSettings.presenceDescription')}</p>
      <FavoriteList
        id="parking-spots"
        title={t('phoneSettings.parkingSpotsDisplayed')}
        favorites={parkingLots.map(({ id, label, defaultLabel }) => ({
          id,
          name: defaultLabel && defaultLabel !== label ? `${label} (${defaultLabel})` : label,
        }))}
        limit={MAX_PARKING_SPOTS}
        addLabel={t('phoneSettings.addParkingSpot')}
        onAdd={() => setModalState('parkingModal', { open: true })}
        removeLabel={t('phoneSettings.removeParkingSpot')}
        onRemove={removeParkingLot}
      />
      <FavoriteList
        id="extensions"
        title={t('phoneSettings.lineExtensionsDisplayed')}
        favorites={extensions.map(({ id, name }) => ({ id, name }))}
        limit={MAX_EXTENSIONS}
        addLabel={t('phoneSettings.addExtension')}
        onAdd={() => setModalState('extensionModal', { open: true })}
        removeLabel={t('phoneSettings.removeExtension')}
        onRemove={removeTrackedExtension}
      />
      <FavoriteList
        id="speed-dial"
        title={t('phoneSettings.speedDial', { maxSpeedDials: MAX_SPEED_DIALS })}
        favorites={[...speedDials.values()].map(({ id, label, number }) => ({ id, name: label, number }))}
        limit={MAX_SPEED_DIALS}
        addLabel={t('phoneSettings.addSpeedDial')}
        onAdd={() => setModalState('speedDialModal', { open: true })}
        editLabel={t('phoneSettings.editSpeedDial')}
        onEdit={id => {
          // The list hands back only an id, so the full record is looked up here for the modal to
          // edit.
          const speedDial = speedDials.get(id)
          // The add button opens the same modal without a record. An id that is no longer in the
          // map therefore opens nothing, instead of a modal that looks like the one for adding.
          if (speedDial) setModalState('speedDialModal', { open: true, speedDial })
        }}
        removeLabel={t('phoneSettings.removeSpeedDial')}
        onRemove={removeSpeedDial}
      />
    </TitledPanel>
  )
}
