import type { ApiTransport, RequestOptions } from '../http/transport'
import type { ExtensionRoutes } from './extensions'
import type { MessagingRoutes } from './messaging'
import type { ListQuery } from './paging'
import { createOperations } from './route'
import type { ScheduleRoutes } from './schedules'
import type { SoundClipRoutes } from './sound-clips'

export interface SwitchboardRoutes {
  'GET /app/v2/phone-numbers/': { query: ListQuery & { pbx_id?: number | undefined } }
}

type ChoiceRoutes = ExtensionRoutes & MessagingRoutes & ScheduleRoutes & SoundClipRoutes & SwitchboardRoutes

export function createSwitchboard(transport: ApiTransport) {
  const { find } = createOperations<ChoiceRoutes>(transport)
  return {
    ...transport,
    delete: (path: string, options?: RequestOptions) => transport.delete(path, undefined, options),
    listExtensions: find('GET /app/v1/extensions/'),
    listMessageGroups: find('GET /app/v1/message-groups/'),
    listPhoneNumbers: find('GET /app/v2/phone-numbers/'),
    listSchedules: find('GET /app/v1/schedules/'),
    listSoundClips: find('GET /app/v1/sound-clips/'),
  }
}
