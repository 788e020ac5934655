// What has to outlive the page and holds files, for which local storage has no room.

/** Each kind is a database of its own. */
export const KeptRecords = {
  RefusedTexts: 'refused-texts',
} as const
type Kind = (typeof KeptRecords)[keyof typeof KeptRecords]

const STORE = 'records'

/** Fails where the browser keeps nothing: the caller goes on without. */
export function keepRecord(kind: Kind, id: string, record: unknown): Promise<unknown> {
  return ask(kind, 'readwrite', store => store.put(record, id))
}

export function dropRecord(kind: Kind, id: string): Promise<unknown> {
  return ask(kind, 'readwrite', store => store.delete(id))
}

/** As they were kept, perhaps by another version. */
export function readRecords(kind: Kind): Promise<unknown[]> {
  return ask(kind, 'readonly', store => store.getAll())
}

/** Nothing of them is left for whoever signs in next. */
export function forgetRecords(kind: Kind): void {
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
    // Left open, it could not be deleted.
    database.close()
  }
}

function settle<Answer>(request: IDBRequest<Answer>): Promise<Answer> {
  return new Promise((resolve, reject) => {
    request.onsuccess = () => resolve(request.result)
    request.onerror = () => reject(request.error)
  })
}
