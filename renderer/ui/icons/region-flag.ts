import FlagUk from './flag-uk'
import FlagUs from './flag-us'

/** The flags of the data regions, by the `flag` of a region. */
export const REGION_FLAG_ICONS = { us: FlagUs, uk: FlagUk }
