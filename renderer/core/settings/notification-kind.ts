/** The kinds of entries in the popup. */
export const NotificationKind = { CALL: 'call', MESSAGE: 'message' } as const
export type NotificationKind = (typeof NotificationKind)[keyof typeof NotificationKind]
