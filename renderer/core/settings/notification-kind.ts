/** The two kinds of entry in the list of the call popup. */
export const NotificationKind = { CALL: 'call', MESSAGE: 'message' } as const
export type NotificationKind = (typeof NotificationKind)[keyof typeof NotificationKind]
