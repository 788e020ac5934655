// Values of list filters.

/** @public */
export const BooleanFilter = { ALL: 'unknown', TRUE: 'true', FALSE: 'false' } as const
/** @public */
export type BooleanFilter = (typeof BooleanFilter)[keyof typeof BooleanFilter]

export const DirectionFilter = { ALL: '', INBOUND: 'inbound', OUTBOUND: 'outbound' } as const
export type DirectionFilter = (typeof DirectionFilter)[keyof typeof DirectionFilter]
