// Stores records with files in IndexedDB, because they are too large for local storage.

/** The names of the databases. */
export const RecordDatabaseName = {
  RefusedTexts: 'refused-texts',
} as const
type Kind = (typeof RecordDatabaseName)[keyof typeof RecordDatabaseName]

const STORE = 'records'

/** Stores a record. Rejects if the browser doesn't allow storage, which callers must handle. */
export function storeRecord(kind: Kind, id: string, record: unknown): Promise<unknown> {
  return ask(kind, 'readwrite', store => store.put(record, id))
}

export function deleteStoredRecord(kind: Kind, id: string): Promise<unknown> {
  return ask(kind, 'readwrite', store => store.delete(id))
}

/** Returns the stored records. Another version of the app may have written them. */
export function loadStoredRecords(kind: Kind): Promise<unknown[]> {
  return ask(kind, 'readonly', store => store.getAll())
}

/** Deletes all records of a kind, so that the next user can't see them. */
export function clearStoredRecords(kind: Kind): void {
  if ('indexedDB' in window) indexedDB.deleteDatabase(kind)
}

async function ask<Answer>(
  kind: Kind,
  mode: IDBTransactionMode,
  question: (store: IDBObjectStore) => IDBRequest<Answer>,
): Promise<Answer> {
  const opening = indexedDB.open(kind)
  opening.onupgradeneeded = () => opening.result.createObjectStore(STORE)
  const database = await settle(opening)
  try {
    return await settle(question(database.transaction(STORE, mode).objectStore(STORE)))
  } finally {
    // An open connection would block the deletion of the database.
    database.close()
  }
}

function settle<Answer>(request: IDBRequest<Answer>): Promise<Answer> {
  return new Promise((resolve, reject) => {
    request.onsuccess = () => resolve(request.result)
    request.onerror = () => reject(request.error)
  })
}
