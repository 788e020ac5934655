import { type ApiFamilies, createApiFamilies } from '@/core/service/api-families'
import { getLegacyApiClient } from './legacy-client'

const families = createApiFamilies(getLegacyApiClient().getHttpTransport())

/** Everything that the service can be asked, in the name of the signed-in user. */
export function getApiFamilies(): ApiFamilies {
  return families
}

/** The same for components. */
export function useApi(): ApiFamilies {
  return getApiFamilies()
}
