import type { ApiTransport, RequestOptions } from '../http/transport'
import type { ExtensionRoutes } from './extensions'
import type { MessagingRoutes } from './messaging'
import type { ListQuery, Page } from './paging'
import { createOperations } from './route'
import type { ScheduleRoutes } from './schedules'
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
    query: ListQuery & { pbx_id: number }
    answer: Page<Omit<Switchboard, 'json_data'>>
  }
  'POST /app/v1/switchboards/': { body: Omit<Switchboard, 'updated_at'>; answer: Switchboard }
  'GET /app/v1/switchboards/{extensionDialPlan}/': { answer: Switchboard }
  'PATCH /app/v1/switchboards/{extensionDialPlan}/': {
    body: Omit<Switchboard, 'updated_at'>
    answer: Switchboard
  }
  'GET /app/v2/phone-numbers/': { query: ListQuery & { pbx_id?: number | undefined } }
}

type ChoiceRoutes = ExtensionRoutes & MessagingRoutes & ScheduleRoutes & SoundClipRoutes & SwitchboardRoutes

export function createSwitchboard(transport: ApiTransport) {
  const { call, find, list, save, send } = createOperations<ChoiceRoutes>(transport)
  return {
    listSwitchboards: list('GET /app/v1/switchboards/'),
    getSwitchboard: call('GET /app/v1/switchboards/{extensionDialPlan}/'),
    createSwitchboard: send('POST /app/v1/switchboards/'),
    updateSwitchboard: save('PATCH /app/v1/switchboards/{extensionDialPlan}/'),
    ...transport,
    delete: (path: string, options?: RequestOptions) => transport.delete(path, undefined, options),
    listExtensions: list('GET /app/v1/extensions/'),
    listMessageGroups: list('GET /app/v1/message-groups/'),
    listPhoneNumbers: find('GET /app/v2/phone-numbers/'),
    listSchedules: list('GET /app/v1/schedules/'),
    listSoundClips: list('GET /app/v1/sound-clips/'),
  }
}
