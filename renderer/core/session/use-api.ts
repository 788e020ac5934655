import { type ApiFamilies, createApiFamilies } from '@/core/service/api-families'
import { getLegacyApiClient } from './service-client'

const families = createApiFamilies(getLegacyApiClient().getHttpTransport())

/** Returns the functions that send requests to the service on behalf of the signed-in user. */
export function getApiFamilies(): ApiFamilies {
  return families
}

/** Returns the functions that send requests to the service, for components. */
export function useApi(): ApiFamilies {
  return getApiFamilies()
}
