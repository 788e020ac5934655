// Which service environment the page talks to. The choice outlives the page; a switch needs a reload.
import { deployment } from './deployment'

export const ApiEnvironment = {
  LOCAL: 'local',
  STAGING: 'staging',
  PRODUCTION: 'production',
  PRODUCTION_UK: 'production_uk',
} as const
export type ApiEnvironment = (typeof ApiEnvironment)[keyof typeof ApiEnvironment]

/** The environment that this bundle was built for; `production` in every release. */
export const BUILD_ENVIRONMENT: string = __BUILD_ENVIRONMENT__

/** How a data region is told to its users; the flag is drawn by whoever shows it. */
export interface DataRegion {
  environment: ApiEnvironment
  abbreviation: string
  fullName: string
  flag: 'us' | 'uk'
  nameKey: 'regionSelector.regions.unitedStates' | 'regionSelector.regions.unitedKingdom'
}

const UNITED_STATES = {
  abbreviation: 'US',
  fullName: 'United States',
  flag: 'us',
  nameKey: 'regionSelector.regions.unitedStates',
} as const

const REGIONS: Record<ApiEnvironment, DataRegion> = {
  local: { environment: 'local', ...UNITED_STATES },
  staging: { environment: 'staging', ...UNITED_STATES },
  production: { environment: 'production', ...UNITED_STATES },
  production_uk: {
    environment: 'production_uk',
    abbreviation: 'UK',
    fullName: 'United Kingdom',
    flag: 'uk',
    nameKey: 'regionSelector.regions.unitedKingdom',
  },
}

/** The regions that a signed-out user may choose from. */
export const DATA_REGIONS: readonly [DataRegion, ...DataRegion[]] = [
  REGIONS.production,
  REGIONS.production_uk,
]

const STORED_ENVIRONMENT_KEY = 'api-environment'

export function getApiEnvironment(): ApiEnvironment {
  try {
    const stored = localStorage.getItem(STORED_ENVIRONMENT_KEY)
    if (stored && Object.hasOwn(REGIONS, stored)) return stored as ApiEnvironment
  } catch {
    // Without storage the deployment's own environment serves.
  }
  return deployment.defaultEnvironment as ApiEnvironment
}

/** Takes effect with the next page load: the caller reloads. */
export function setApiEnvironment(environment: ApiEnvironment): void {
  localStorage.setItem(STORED_ENVIRONMENT_KEY, environment)
}

export function getDataRegion(environment: ApiEnvironment): DataRegion {
  return REGIONS[environment]
}

export function isProductionEnvironment(): boolean {
  return getApiEnvironment() === ApiEnvironment.PRODUCTION
}
