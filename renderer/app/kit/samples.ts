import type { ReactNode } from 'react'

/** What a family of components shows of itself: each component by its name, in each of its states. */
export type Samples = Record<string, Record<string, ReactNode>>
