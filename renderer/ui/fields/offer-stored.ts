import type { RecordOption } from './record-field'

/** What is stored can stay, also where the list doesn't know it: it then stands first. */
export function offerStored<Key extends number | string>(
  options: RecordOption<Key>[],
  stored: Key | null,
  label = String(stored),
): RecordOption<Key>[] {
  const isKnown = stored === null || options.some(({ id }) => id === stored)
  return isKnown ? options : [{ id: stored, label }, ...options]
}
