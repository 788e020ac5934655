import { SquareParking } from 'lucide-react'
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { callActionNames } from '@/telephony/calls/call-actions'
import { PresenceState } from '@/telephony/sip/presence'
import { useTooltip } from '@/ui/button/use-tooltip'
import { ButtonVariant, VantriButton, type VantriButtonProps } from '@/ui/button/vantri-button'
import { MenuPlacement } from '@/ui/menu/popup'
import { useMenu } from '@/ui/menu/use-menu'
import type { ParkingLot } from '../../../bridge/shared-variables'
import {
  CallActionTilePlaceholder,
  CallActionVariant,
  IncomingCallActionTile,
} from './incoming-call-action-tile'
import styles from './park-and-accept-button.module.css'
import { ParkingLotMenuItemContent } from './parking-lot-menu-item-content'

interface ParkAndAcceptButtonProps {
  parkingLots: readonly ParkingLot[]
  /** Parks the current call in this lot and answers the new one. */
  onClickParkingLot: (lot: ParkingLot) => void
  /** Renders a small button without text, for the popup window. */
  isInPopup?: boolean
  vantriButtonProps?: VantriButtonProps
  /** Whether Enter and Space press the tile, as in `IncomingCallActionTile`. */
  allowKeyboardActivation?: boolean
  children?: ReactNode
}

/** Opens a menu of parking lots for the current call, then answers the new one. */
export function ParkAndAcceptButton({
  parkingLots,
  onClickParkingLot,
  isInPopup = false,
  vantriButtonProps,
  allowKeyboardActivation = true,
  children,
}: ParkAndAcceptButtonProps): ReactNode {
  const { t } = useTranslation()
  const { isOpen, trigger, menu } = useMenu({
    items: parkingLots.map(lot => ({
      value: lot,
      content: <ParkingLotMenuItemContent parkingLot={lot} />,
      searchLabel: lot.label,
      clickDisabled: lot.presence === PresenceState.Unavailable,
    })),
    onSelect: onClickParkingLot,
    header: <p className={styles.header}>{t('webPhone.selectParkingSpot')}</p>,
    menuOptions: isInPopup
      ? { placement: MenuPlacement.BottomRight, width: '12.75rem', maxHeight: '70vh' }
      : { placement: MenuPlacement.RightTop, width: '18.75rem' },
  })
  const name = t(callActionNames.popup.parkAndAccept)
  const tooltip = useTooltip(
    { ...vantriButtonProps, ...trigger },
    { content: name, disabled: isOpen, isDescription: false },
  )
  if (parkingLots.length === 0) {
    return isInPopup ? <span className={vantriButtonProps?.className} /> : <CallActionTilePlaceholder />
  }
  if (isInPopup) {
    return (
      <>
        <VantriButton
          leftIcon={SquareParking}
          variant={ButtonVariant.Success_300}
          {...tooltip.trigger}
          aria-label={name}
        />
        {tooltip.bubble}
        {menu}
      </>
    )
  }
  return (
    <>
      <IncomingCallActionTile
        {...trigger}
        variant={CallActionVariant.ParkAndAccept}
        isActive={isOpen}
        allowKeyboardActivation={allowKeyboardActivation}
      >
        {children}
      </IncomingCallActionTile>
      {menu}
    </>
  )
}
