import FlagUk from './flag-uk'
import FlagUs from './flag-us'

/** By what a data region calls its flag. */
export const REGION_FLAGS = { us: FlagUs, uk: FlagUk }
