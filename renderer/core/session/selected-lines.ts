// The lines that each user had selected at their last sign-out, so that the web phone is on again after the next sign-in.
import type { Extension } from '@/core/service/extensions'
import { readLocalStorageValue, writeLocalStorageField } from '@/core/storage/local-storage'
import { StorageKey } from '@/core/storage/storage-keys'
import {
  createStoredObjectParser,
  createStoredRecordParser,
  parseStoredNumber,
} from '@/core/storage/stored-value-parsers'

/** The selected line by PBX id. */
type SelectedLines = Record<number, Extension>

export const parseStoredLine = createStoredObjectParser<Extension>({ id: parseStoredNumber })
export const parseStoredSelectedLines = createStoredRecordParser(parseStoredLine)
const parseLinesByUser = createStoredRecordParser<SelectedLines>(parseStoredSelectedLines)

export function storeSelectedLines(userId: string | number, lines: SelectedLines): void {
  writeLocalStorageField(StorageKey.SelectedLines, String(userId), lines)
}

export function loadSelectedLines(userId: string | number | undefined): SelectedLines | undefined {
  return userId === undefined
    ? undefined
    : readLocalStorageValue(StorageKey.SelectedLines, {}, parseLinesByUser)[userId]
}
