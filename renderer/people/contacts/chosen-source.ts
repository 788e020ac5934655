import { useQuery } from '@tanstack/react-query'
import { getDefaultStore, useAtom } from 'jotai'
import { StorageKey } from '@/core/storage/storage-keys'
import { storedAtom } from '@/core/storage/stored-atom'
import { asNumber, asObject } from '@/core/storage/stored-shapes'
import { contactSourcesQuery } from './contact-queries'

interface ChosenSource {
  selectedContactSourceId?: number
  /** The sources of one PBX mean nothing on another. */
  pbxId?: number
}

const chosenSourceAtom = storedAtom<ChosenSource>(
  StorageKey.ContactsLs,
  {},
  asObject<ChosenSource>({}, { selectedContactSourceId: asNumber, pbxId: asNumber }),
)

/**
 * The source to which the list of contacts is narrowed; none stands for all of them. One that nobody can see in the
 * menu, because it is gone or not known yet, narrows nothing.
 */
export function useChosenContactSource(
  pbxId: number,
): [sourceId: number | undefined, choose: (sourceId: number | undefined) => void] {
  const { data: sources } = useQuery(contactSourcesQuery(pbxId))
  const [chosen, setChosen] = useAtom(chosenSourceAtom)
  const source = sources?.find(({ id }) => chosen.pbxId === pbxId && id === chosen.selectedContactSourceId)
  return [source?.id, id => setChosen(id === undefined ? {} : { selectedContactSourceId: id, pbxId })]
}

export function hasChosenContactSource(pbxId: number): boolean {
  const chosen = getDefaultStore().get(chosenSourceAtom)
  return chosen.pbxId === pbxId && chosen.selectedContactSourceId !== undefined
}

/** Whoever comes back to the contacts begins with all of them; a reload keeps the choice. */
export function forgetContactSource(): void {
  getDefaultStore().set(chosenSourceAtom, {})
}
