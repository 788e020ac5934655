import extensions from '../local-service/records/extensions'
import type { LocalService } from '../local-service/service'

const MAX_LINES = 999

/** Gives a user with one line as many lines as a PBX can have. */
export function addManyLinesToUser(service: LocalService, username: string): void {
  const { collection } = service.get(extensions)
  const { id: userId } = service.accounts.find(username)
  const firstLine = collection.all.find(line => line.user_id === userId)
  if (!firstLine) throw new Error(`${username} has no line.`)
  for (let index = 1; index < MAX_LINES; index++) {
    const rest = { id: 70_000 + index, uuid: crypto.randomUUID(), name: `Treatment room ${index}` }
    collection.add({ ...firstLine, ...rest, number: String(7000 + index) })
  }
}
