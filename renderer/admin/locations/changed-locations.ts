// What follows when somebody has changed a location, or has tried to.
import { refreshExtensions } from '@/core/records/extensions'
import { refreshLocations } from '@/core/records/locations'

/** Lines tell where they stand. */
export function refreshOffices(pbxId: number): void {
  refreshLocations()
  refreshExtensions(pbxId)
}
