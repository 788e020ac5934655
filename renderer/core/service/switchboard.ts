/*
 * Combines the route maps of extensions, messaging, older schedules and sound clips with those of
 * switchboards, so that one set of builders can type requests to all of them. The result offers
 * named calls beside the methods of the transport itself, which take a path.
 */
import type { ApiTransport, RequestOptions } from '../http/transport'
import type { ExtensionRoutes } from './extensions'
import type { MessagingRoutes } from './messaging'
import type { ListQueryParams, Page } from './pagination'
import { createRequestBuilders } from './route'
import type { LegacyScheduleRoutes } from './schedules'
import type { SoundClipRoutes } from './sound-clips'

/** The call routing of an extension of the type `ExtensionDialPlan`. */
export interface Switchboard {
  /** The id of the extension. */
  extension_dial_plan: number
  /** The routing document that the telephone service runs: an array, JSON text or, in old switchboards, any value. */
  json_data: unknown
  updated_at: string
}

export interface SwitchboardRoutes {
  'GET /app/v1/switchboards/': {
    /**
     * Entries lack `json_data`, so fetch a switchboard by the id of its extension to get its
     * routing.
     */
    query: ListQueryParams & { pbx_id: number }
    response: Page<Omit<Switchboard, 'json_data'>>
  }
  'POST /app/v1/switchboards/': { body: Omit<Switchboard, 'updated_at'>; response: Switchboard }
  'GET /app/v1/switchboards/{extensionDialPlan}/': { response: Switchboard }
  'PATCH /app/v1/switchboards/{extensionDialPlan}/': {
    /**
     * Not partial, although this is a PATCH: an update carries the extension id and the whole
     * routing document.
     */
    body: Omit<Switchboard, 'updated_at'>
    response: Switchboard
  }
  'GET /app/v2/phone-numbers/': { query: ListQueryParams & { pbx_id?: number | undefined } }
}

type SwitchboardEditorRoutes = ExtensionRoutes &
  MessagingRoutes &
  LegacyScheduleRoutes &
  SoundClipRoutes &
  SwitchboardRoutes

/**
 * Entries after the spread replace transport methods of the same name, while those before it would
 * be replaced.
 */
export function createSwitchboard(transport: ApiTransport) {
  const { call, find, list, save, send } = createRequestBuilders<SwitchboardEditorRoutes>(transport)
  return {
    listSwitchboards: list('GET /app/v1/switchboards/'),
    getSwitchboard: call('GET /app/v1/switchboards/{extensionDialPlan}/'),
    createSwitchboard: send('POST /app/v1/switchboards/'),
    updateSwitchboard: save('PATCH /app/v1/switchboards/{extensionDialPlan}/'),
    ...transport,
    // Must follow the spread to take effect. It lets callers pass options second, where the
    // transport expects them third.
    delete: (path: string, options?: RequestOptions) => transport.delete(path, undefined, options),
    listExtensions: list('GET /app/v1/extensions/'),
    listMessageGroups: list('GET /app/v1/message-groups/'),
    listPhoneNumbers: find('GET /app/v2/phone-numbers/'),
    listSchedules: list('GET /app/v1/schedules/'),
    listSoundClips: list('GET /app/v1/sound-clips/'),
  }
}
