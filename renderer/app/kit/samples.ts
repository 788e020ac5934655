import type { ReactNode } from 'react'

/** The samples of a family of components, by the names of component and state. */
export type SamplesByComponent = Record<string, Record<string, ReactNode>>
