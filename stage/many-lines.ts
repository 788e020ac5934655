import extensions from '../local-service/records/extensions'
import type { LocalService } from '../local-service/service'

const MOST_LINES = 999

/** Gives a user with one line as many lines as a PBX can have. */
export function addManyLines(service: LocalService, username: string): void {
  const { collection } = service.get(extensions)
  const { id: userId } = service.accounts.find(username)
  const own = collection.all.find(line => line.user_id === userId)
  if (!own) throw new Error(`${username} has no line.`)
  for (let index = 1; index < MOST_LINES; index++) {
    const rest = { id: 70_000 + index, uuid: crypto.randomUUID(), name: `Treatment room ${index}` }
    collection.add({ ...own, ...rest, number: String(7000 + index) })
  }
}
