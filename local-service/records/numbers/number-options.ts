// The statuses and carriers of phone numbers.

/** The statuses of a number. The first is the default. */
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

/** The integrations to which texts can be relayed. They are available on each PBX. */
export const INTEGRATIONS = [
  { id: 1, name: 'Recall reminders' },
  { id: 2, name: 'Practice software' },
]

export function getStatusByName(name: string): { id: number; display: string } {
  return toStatus(STATUSES.find(status => status.name === name)?.id)
}

/** Returns a status in the format of a phone number's record. */
export function toStatus(id: unknown): { id: number; display: string } {
  const status = STATUSES.find(entry => entry.id === id)
  if (!status) throw new Error(`There is no status ${id}.`)
  return { id: status.id, display: status.name }
}
