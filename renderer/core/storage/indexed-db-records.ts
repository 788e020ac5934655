// Stores records with files in IndexedDB, because they are too large for local storage.
import { isStorageBlocked } from './blocked-storage'

/** The names of the databases. Another name would hide the records that are already stored. */
export const RecordDatabaseName = {
  UnsentTexts: 'refused-texts',
} as const
type Kind = (typeof RecordDatabaseName)[keyof typeof RecordDatabaseName]

const STORE_NAME = 'records'

/** Stores a record. Rejects if the browser doesn't allow storage, which callers must handle. */
export function storeIndexedDbRecord(kind: Kind, id: string, record: unknown): Promise<unknown> {
  return runRequest(kind, 'readwrite', store => store.put(record, id))
}

export function deleteIndexedDbRecord(kind: Kind, id: string): Promise<unknown> {
  return runRequest(kind, 'readwrite', store => store.delete(id))
}

/** Returns the stored records. Another version of the app may have written them. */
export function loadIndexedDbRecords(kind: Kind): Promise<unknown[]> {
  return runRequest(kind, 'readonly', store => store.getAll())
}

/**
 * Replaces each stored record with the result of `change`, unless that is the same object. A record that is deleted at
 * the same time isn't stored again.
 */
export function updateIndexedDbRecords(kind: Kind, change: (record: unknown) => unknown): Promise<unknown> {
  return runRequest(kind, 'readwrite', store => {
    const request = store.openCursor()
    request.onsuccess = () => {
      const cursor = request.result
      if (!cursor) return
      const changed = change(cursor.value)
      if (changed !== cursor.value) cursor.update(changed)
      cursor.continue()
    }
    return request
  })
}

/** Deletes all records of a kind, so that the next user can't see them. */
export function deleteIndexedDbDatabase(kind: Kind): void {
  if ('indexedDB' in window && !isStorageBlocked) indexedDB.deleteDatabase(kind)
}

/** Resolves once the changes were written. */
async function runRequest<Result>(
  kind: Kind,
  mode: IDBTransactionMode,
  createRequest: (store: IDBObjectStore) => IDBRequest<Result>,
): Promise<Result> {
  const openRequest = indexedDB.open(kind)
  openRequest.onupgradeneeded = () => openRequest.result.createObjectStore(STORE_NAME)
  const database = await new Promise<IDBDatabase>((resolve, reject) => {
    openRequest.onsuccess = () => resolve(openRequest.result)
    openRequest.onerror = () => reject(openRequest.error)
  })
  try {
    const transaction = database.transaction(STORE_NAME, mode)
    const request = createRequest(transaction.objectStore(STORE_NAME))
    await new Promise<void>((resolve, reject) => {
      transaction.oncomplete = () => resolve()
      transaction.onabort = () => reject(transaction.error)
    })
    return request.result
  } finally {
    // An open connection would block the deletion of the database.
    database.close()
  }
}
