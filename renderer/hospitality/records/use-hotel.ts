import { useMemo } from 'react'
import { useUserSession } from '@/core/session/use-user-state'
import { useHotelPermissions } from '../hotel-permissions'
import type { Hotel } from './hotel'

/** The PBX that the page is about, once the session knows it. */
export function useHotel(timeZone: string): Hotel | undefined {
  const pbx = useUserSession(session => session.pbx)
  const { permissions } = useHotelPermissions()
  return useMemo(() => pbx && { pbx, timeZone, permissions }, [pbx, timeZone, permissions])
}
