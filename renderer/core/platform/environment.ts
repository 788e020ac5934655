// The service environment that the page uses. The selection is stored. A change takes effect after a reload.
import { deployment } from './deployment'

export const ApiEnvironment = {
  LOCAL: 'local',
  STAGING: 'staging',
  PRODUCTION: 'production',
  PRODUCTION_UK: 'production_uk',
} as const
export type ApiEnvironment = (typeof ApiEnvironment)[keyof typeof ApiEnvironment]

/** The environment that this bundle was built for. Always `production` in releases. */
export const BUILD_ENVIRONMENT: string = __BUILD_ENVIRONMENT__

/** A data region, as users see it. */
export interface DataRegionDetails {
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

const REGIONS: Record<ApiEnvironment, DataRegionDetails> = {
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

/** The regions that users can select before they sign in. */
export const DATA_REGIONS: readonly [DataRegionDetails, ...DataRegionDetails[]] = [
  REGIONS.production,
  REGIONS.production_uk,
]

const STORED_ENVIRONMENT_KEY = 'api-environment'

export function getApiEnvironment(): ApiEnvironment {
  try {
    const stored = localStorage.getItem(STORED_ENVIRONMENT_KEY)
    if (stored && Object.hasOwn(REGIONS, stored)) return stored as ApiEnvironment
  } catch {
    // Without local storage, the default environment is used.
  }
  return deployment.defaultEnvironment as ApiEnvironment
}

/** Stores the environment. The caller must reload the page for it to take effect. */
export function setApiEnvironment(environment: ApiEnvironment): void {
  localStorage.setItem(STORED_ENVIRONMENT_KEY, environment)
}

export function getRegionForEnvironment(environment: ApiEnvironment): DataRegionDetails {
  return REGIONS[environment]
}

export function isProductionEnvironment(): boolean {
  return getApiEnvironment() === ApiEnvironment.PRODUCTION
}
