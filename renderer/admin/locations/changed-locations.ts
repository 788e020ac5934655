// What follows when somebody has changed a location, or has tried to.
import { joinMessages, readRefusal } from '@/core/http/refusal'
import { showErrorToast } from '@/core/page/toasts'
import { refreshExtensions } from '@/core/records/extensions'
import { refreshLocations } from '@/core/records/locations'

/** The service's words where it has some about this location, else ours. */
export function tellRefusal(failure: unknown, fallback: string): void {
  showErrorToast({ message: joinMessages(readRefusal(failure)) || fallback })
}

/** Lines tell where they stand. */
export function refreshOffices(pbxId: number): void {
  refreshLocations()
  refreshExtensions(pbxId)
}
