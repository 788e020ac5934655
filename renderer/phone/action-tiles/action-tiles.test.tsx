import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, it, vi } from 'vitest'
import { PresenceState } from '@/telephony/sip/presence'
import { CallActionVariant, IncomingCallActionTile } from './incoming-call-action-tile'
import { ParkAndAcceptButton } from './park-and-accept-button'

const lots = [
  { id: 1, label: 'Parking 1', defaultLabel: '', targetNumber: '5901', presence: PresenceState.Unavailable },
  { id: 2, label: 'Parking 2', defaultLabel: '', targetNumber: '5902', presence: PresenceState.Unknown },
]

it('ignores Enter and Space while keyboard activation is off, but accepts clicks', async () => {
  const [onClick, onKeyDown] = [vi.fn(), vi.fn()]
  render(
    // biome-ignore lint/a11y/noStaticElementInteractions: stands in for the page's own key handler
    <div onKeyDown={onKeyDown}>
      <IncomingCallActionTile
        variant={CallActionVariant.Accept}
        allowKeyboardActivation={false}
        onClick={onClick}
      >
        Accept Call
      </IncomingCallActionTile>
    </div>,
  )
  const tile = screen.getByRole('button', { name: 'Accept Call' })
  tile.focus()
  await userEvent.keyboard('{Enter} ')
  expect([onClick.mock.calls.length, onKeyDown.mock.calls.length]).toEqual([0, 0])
  await userEvent.click(tile)
  expect(onClick).toHaveBeenCalledOnce()
})

it.each([true, false])('parks the call only in a free parking lot (in the popup: %s)', async isInPopup => {
  const onClickParkingLot = vi.fn()
  const createButton = (parkingLots = lots) => (
    <ParkAndAcceptButton {...{ parkingLots, onClickParkingLot, isInPopup }}>
      Park & Accept
    </ParkAndAcceptButton>
  )
  const { rerender } = render(createButton())
  const button = screen.getByRole('button', { name: /^Park/ })
  await userEvent.click(button)
  await userEvent.click(screen.getByRole('menuitem', { name: /Parking 1/ }))
  expect(onClickParkingLot).not.toHaveBeenCalled()
  await userEvent.keyboard('{Escape}')
  expect([screen.queryByRole('menu'), document.activeElement]).toEqual([null, button])

  await userEvent.click(button)
  await userEvent.click(screen.getByRole('menuitem', { name: 'Parking 2' }))
  expect(onClickParkingLot.mock.calls[0]?.[0]).toBe(lots[1])
  rerender(createButton([]))
  expect(screen.queryByRole('button')).toBeNull()
})
