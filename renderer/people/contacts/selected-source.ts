import { useQuery } from '@tanstack/react-query'
import { getDefaultStore, useAtom } from 'jotai'
import { StorageKey } from '@/core/storage/storage-keys'
import { createStoredAtom } from '@/core/storage/stored-atom'
import { createStoredObjectParser, parseStoredNumber } from '@/core/storage/stored-value-parsers'
import { contactSourcesQuery } from './contact-queries'

interface SelectedSource {
  selectedContactSourceId?: number
  /** The PBX to which the source belongs. */
  pbxId?: number
}

const selectedSourceAtom = createStoredAtom<SelectedSource>(
  StorageKey.ContactsLs,
  {},
  createStoredObjectParser<SelectedSource>(
    {},
    { selectedContactSourceId: parseStoredNumber, pbxId: parseStoredNumber },
  ),
  { isShared: false },
)

/**
 * Returns the source by which the contact list is filtered, or `undefined` for all sources. A source that is deleted
 * or not loaded yet is ignored, since the menu can't show it.
 */
export function useSelectedContactSourceId(
  pbxId: number,
): [sourceId: number | undefined, select: (sourceId: number | undefined) => void] {
  const { data: sources } = useQuery(contactSourcesQuery(pbxId))
  const [selected, setSelected] = useAtom(selectedSourceAtom)
  const source = sources?.find(
    ({ id }) => selected.pbxId === pbxId && id === selected.selectedContactSourceId,
  )
  return [source?.id, id => setSelected(id === undefined ? {} : { selectedContactSourceId: id, pbxId })]
}

export function hasStoredContactSource(pbxId: number): boolean {
  const selected = getDefaultStore().get(selectedSourceAtom)
  return selected.pbxId === pbxId && selected.selectedContactSourceId !== undefined
}

/**
 * Clears the selected source, so that users who return to the contacts see all of them. Reloading the page keeps the
 * source.
 */
export function clearStoredContactSource(): void {
  getDefaultStore().set(selectedSourceAtom, {})
}
