import { unwrapResponse } from '@/core/http/unwrap-response'
import { invalidateRecords } from '@/core/records/changes'
import { isInactiveExtension } from '@/core/records/extensions'
import type { Extension } from '@/core/service/extensions'
import { getApiFamilies } from '@/core/session/use-api'

/** The number of parallel requests. It is small because each request reboots phones. */
const BATCH_SIZE = 5

/** Activates or deactivates lines. Skips lines that are in the requested state, and continues after a failure. */
export async function setLinesActive(
  pbxId: number,
  lines: readonly Extension[],
  active: boolean,
): Promise<{ succeeded: number; failed: number }> {
  const { setActiveState } = getApiFamilies().extensions
  const linesToChange = lines.filter(line => isInactiveExtension(line) === active)
  let succeeded = 0
  for (let start = 0; start < linesToChange.length; start += BATCH_SIZE) {
    const results = await Promise.allSettled(
      linesToChange
        .slice(start, start + BATCH_SIZE)
        .map(async ({ id }) => unwrapResponse(await setActiveState(pbxId, id, { active }))),
    )
    succeeded += results.filter(({ status }) => status === 'fulfilled').length
  }
  void invalidateRecords('extension')
  return { succeeded, failed: linesToChange.length - succeeded }
}
