import { useMemo } from 'react'
import { useUserSession } from '@/core/session/use-user-session'
import { useHotelPermissions } from '../hotel-permissions'
import type { CurrentHotel } from './hotel'

/** Returns the context of a hotel page for the current PBX, or `undefined` until the PBX has loaded. */
export function useCurrentHotel(timeZone: string): CurrentHotel | undefined {
  const pbx = useUserSession(session => session.pbx)
  const { permissions } = useHotelPermissions()
  return useMemo(() => pbx && { pbx, timeZone, permissions }, [pbx, timeZone, permissions])
}
