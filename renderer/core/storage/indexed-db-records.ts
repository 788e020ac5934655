// Stores records with files in IndexedDB, because they are too large for local storage.

/** The names of the databases. */
export const RecordDatabaseName = {
  RejectedTexts: 'refused-texts',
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

/** Deletes all records of a kind, so that the next user can't see them. */
export function deleteIndexedDbDatabase(kind: Kind): void {
  if ('indexedDB' in window) indexedDB.deleteDatabase(kind)
}

async function runRequest<Result>(
  kind: Kind,
  mode: IDBTransactionMode,
  createRequest: (store: IDBObjectStore) => IDBRequest<Result>,
): Promise<Result> {
  const openRequest = indexedDB.open(kind)
  openRequest.onupgradeneeded = () => openRequest.result.createObjectStore(STORE_NAME)
  const database = await waitForRequest(openRequest)
  try {
    return await waitForRequest(createRequest(database.transaction(STORE_NAME, mode).objectStore(STORE_NAME)))
  } finally {
    // An open connection would block the deletion of the database.
    database.close()
  }
}

function waitForRequest<Result>(request: IDBRequest<Result>): Promise<Result> {
  return new Promise((resolve, reject) => {
    request.onsuccess = () => resolve(request.result)
    request.onerror = () => reject(request.error)
  })
}
