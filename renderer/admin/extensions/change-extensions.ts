// Every change to the extensions of a PBX goes through here.
import { queryClient } from '@/core/cache/query-client'
import type { ApiResponse } from '@/core/http/api-response'
import { takeAnswer } from '@/core/http/take-answer'
import { refreshExtensions } from '@/core/records/extensions'
import { keyOfDevices } from '../devices/device-queries'
import { outdateUserDetails } from '../users/users-queries'

/**
 * `changeExtensions(pbxId, getApiFamilies().extensions.createLine(pbxId, line))`: rejects with the service's answer;
 * whatever lists extensions asks anew, after a failure too. @public
 */
export async function changeExtensions<Answer>(
  pbxId: number,
  request: Promise<ApiResponse<Answer>>,
): Promise<Answer> {
  try {
    return takeAnswer(await request)
  } finally {
    refreshExtensions(pbxId)
    outdateUserDetails()
    // Phones name the number of their line.
    void queryClient.invalidateQueries({ queryKey: keyOfDevices(pbxId), refetchType: 'none' })
  }
}
