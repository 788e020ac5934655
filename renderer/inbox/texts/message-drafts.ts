import { getDefaultStore } from 'jotai'
import { useAtomSlice } from '@/core/storage/atom-slice'
import { StorageKey } from '@/core/storage/storage-keys'
import { storedAtom } from '@/core/storage/stored-atom'
import { asRecordOf, asString } from '@/core/storage/stored-shapes'

/** The drafts by thread id. */
const draftsAtom = storedAtom<Readonly<Record<string, string>>>(
  StorageKey.MessageDrafts,
  {},
  asRecordOf(asString),
)

export function useMessageDraft(threadId: number): [text: string, setText: (text: string) => void] {
  const text = useAtomSlice(draftsAtom, drafts => drafts[threadId] ?? '')
  const setText = (next: string) =>
    getDefaultStore().set(draftsAtom, ({ [threadId]: _, ...others }) =>
      next ? { ...others, [threadId]: next } : others,
    )
  return [text, setText]
}
