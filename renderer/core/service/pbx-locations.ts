import type { ApiTransport } from '../http/transport'
import type { ListQueryParams, Page } from './pagination'
import { createRequestBuilders } from './route'

/** A phone number with its emergency address, where help is sent after an emergency call. */
export interface LocationPhoneNumber {
  id: number
  number: string
  number_for_display: string | null
  e911_address: string | null
  e911_address_2?: string | null
  e911_city: string | null
  e911_state: string | null
  e911_postal_code: string | null
}

/** An office with its lines. Their emergency calls show `phone_number`. */
export interface PbxLocation {
  id: number
  pbx_id: number
  name: string
  extension_count: number
  phone_number: LocationPhoneNumber | null
}

export interface PbxLocationFields {
  name: string
  phone_number_id: number | null
}

interface PbxLocationQuery extends ListQueryParams {
  pbx_id: number
}

export interface PbxLocationRoutes {
  'GET /app/v1/locations/': { query: PbxLocationQuery; response: Page<PbxLocation> }
  'POST /app/v1/locations/': { body: PbxLocationFields & { pbx_id: number }; response: PbxLocation }
  'PATCH /app/v1/locations/{id}/': { body: Partial<PbxLocationFields>; response: PbxLocation }
  /** Moves the lines to the new location. Without one, a location that has lines can't be deleted. */
  'DELETE /app/v1/locations/{id}/': { query: { new_location_id?: number | undefined } }
  /** Lists the phone numbers that no other location uses. */
  'GET /app/v1/locations/available-phone-numbers/': {
    query: { pbx_id: number; exclude_location_id?: number | undefined }
    response: LocationPhoneNumber[]
  }
}

export function createPbxLocationApi(transport: ApiTransport) {
  const { list, remove, send } = createRequestBuilders<PbxLocationRoutes>(transport)
  return {
    getLocations: list('GET /app/v1/locations/'),
    createLocation: send('POST /app/v1/locations/'),
    updateLocation: send('PATCH /app/v1/locations/{id}/'),
    deleteLocation: remove('DELETE /app/v1/locations/{id}/'),
    getAvailablePhoneNumbers: list('GET /app/v1/locations/available-phone-numbers/'),
  }
}
