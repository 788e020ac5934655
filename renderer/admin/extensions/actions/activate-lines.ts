import { takeAnswer } from '@/core/http/take-answer'
import { invalidateRecords } from '@/core/records/changes'
import { isInactive } from '@/core/records/extensions'
import type { Extension } from '@/core/service/extensions'
import { getApiFamilies } from '@/core/session/use-api'

/** Each of them reboots phones: the next ones wait until these are through. */
const AT_ONCE = 5

/** Puts those in or out of service that aren't yet. One that refuses holds up no other. */
export async function activateLines(
  pbxId: number,
  lines: readonly Extension[],
  active: boolean,
): Promise<{ succeeded: number; failed: number }> {
  const { setActiveState } = getApiFamilies().extensions
  const changed = lines.filter(line => isInactive(line) === active)
  let succeeded = 0
  for (let start = 0; start < changed.length; start += AT_ONCE) {
    const answers = await Promise.allSettled(
      changed
        .slice(start, start + AT_ONCE)
        .map(async ({ id }) => takeAnswer(await setActiveState(pbxId, id, { active }))),
    )
    succeeded += answers.filter(({ status }) => status === 'fulfilled').length
  }
  void invalidateRecords('extension')
  return { succeeded, failed: changed.length - succeeded }
}
