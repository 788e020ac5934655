import type { RecordOption } from './record-field'

/** Adds the stored value as the first option if the options lack it, so that the user can keep it. */
export function includeStoredOption<Key extends number | string>(
  options: RecordOption<Key>[],
  stored: Key | null,
  label = String(stored),
): RecordOption<Key>[] {
  const isIncluded = stored === null || options.some(({ id }) => id === stored)
  return isIncluded ? options : [{ id: stored, label }, ...options]
}
