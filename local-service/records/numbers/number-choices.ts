// What a phone number can be set to at the carriers.

/** Where a number stands; the first is what a new one usually has. */
export const STATUSES = [
  'Active',
  'Inactive',
  'Pending Port',
  'Porting',
  'FOC',
  'Port Rejected',
  'Ported Out',
  'Suspended',
  'Disconnected',
  'Reserved',
  'Deleted',
].map((name, index) => ({ id: index + 1, name }))

export const PROVIDERS = ['Unassigned', 'Bandwidth', 'Bandwidth UP', 'Telnyx', 'Voip Innovations'].map(
  (name, index) => ({ id: index + 1, name }),
)

/** Whoever takes relayed texts; each PBX has them. */
export const INTEGRATIONS = [
  { id: 1, name: 'Recall reminders' },
  { id: 2, name: 'Practice software' },
]

export function statusCalled(name: string): { id: number; display: string } {
  return toStatus(STATUSES.find(status => status.name === name)?.id)
}

/** As a record has it. */
export function toStatus(id: unknown): { id: number; display: string } {
  const status = STATUSES.find(entry => entry.id === id)
  if (!status) throw new Error(`There is no status ${id}.`)
  return { id: status.id, display: status.name }
}
