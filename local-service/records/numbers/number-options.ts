// The statuses and carriers of phone numbers.

/** The statuses of a number. The first is the default. */
export const PHONE_NUMBER_STATUSES = [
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

export const CARRIERS = ['Unassigned', 'Bandwidth', 'Bandwidth UP', 'Telnyx', 'Voip Innovations'].map(
  (name, index) => ({ id: index + 1, name }),
)

/** The integrations to which texts can be relayed. They are available on each PBX. */
export const TEXT_RELAY_INTEGRATIONS = [
  { id: 1, name: 'Recall reminders' },
  { id: 2, name: 'Practice software' },
]

export function getStatusByName(name: string): { id: number; display: string } {
  return toPhoneNumberStatus(PHONE_NUMBER_STATUSES.find(status => status.name === name)?.id)
}

/** Returns a status in the format of a phone number's record. */
export function toPhoneNumberStatus(id: unknown): { id: number; display: string } {
  const status = PHONE_NUMBER_STATUSES.find(entry => entry.id === id)
  if (!status) throw new Error(`There is no status ${id}.`)
  return { id: status.id, display: status.name }
}
