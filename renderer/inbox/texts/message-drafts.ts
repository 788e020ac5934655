import { atom, getDefaultStore } from 'jotai'
import { useAtomSlice } from '@/core/storage/atom-slice'
import { readLocalStorageValue } from '@/core/storage/local-storage'
import { StorageKey } from '@/core/storage/storage-keys'
import { createStoredAtom } from '@/core/storage/stored-atom'
import { createStoredRecordParser, parseStoredString } from '@/core/storage/stored-value-parsers'

const parseDrafts = createStoredRecordParser(parseStoredString)

/** The drafts by thread id. */
const draftsAtom = createStoredAtom<Readonly<Record<string, string>>>(
  StorageKey.MessageDrafts,
  {},
  parseDrafts,
)

export function useMessageDraft(threadId: number): [text: string, setText: (text: string) => void] {
  const text = useAtomSlice(draftsAtom, drafts => drafts[threadId] ?? '')
  const setText = (next: string) =>
    getDefaultStore().set(draftsAtom, ({ [threadId]: _, ...others }) =>
      next ? { ...others, [threadId]: next } : others,
    )
  return [text, setText]
}

/** Returns whether the user has started to write a text in any thread and in any tab. */
export function hasMessageDraft(): boolean {
  const drafts = readLocalStorageValue(StorageKey.MessageDrafts, {}, parseDrafts)
  return Object.values(drafts).some(text => text.trim() !== '')
}

/** The files attached to the drafts, by thread id. Unlike the texts, they don't survive a reload. */
const draftFilesAtom = atom<Readonly<Record<string, File>>>({})

export function useDraftFile(threadId: number): [file: File | undefined, setFile: (file?: File) => void] {
  const file = useAtomSlice(draftFilesAtom, files => files[threadId])
  const setFile = (next?: File) =>
    getDefaultStore().set(draftFilesAtom, ({ [threadId]: _, ...others }) =>
      next ? { ...others, [threadId]: next } : others,
    )
  return [file, setFile]
}
