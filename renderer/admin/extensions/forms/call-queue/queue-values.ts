/*
 * Converts a call queue between the shape of the service and the shape of the form. Whole numbers
 * are edited as text, the announcement flag as a boolean, and the members as changes relative to
 * the stored ones. One function fills the form from a stored queue or from defaults, and the other
 * turns the edited values back into a request body, for which the caller supplies the current
 * member ids.
 */
import {
  type CallQueueRequestBody,
  type ExtensionType,
  QUEUE_RING_STRATEGIES,
  toNumericFlag,
} from '@/core/service/extension-records'
import type { ExtensionDetailsOf } from '@/core/service/extensions'
import {
  applySelectionChanges,
  NO_SELECTION_CHANGES,
  type SelectionChanges,
} from '@/ui/fields/selection-changes'
import {
  type BasicExtensionFormValues,
  toBasicExtensionBody,
  toBasicExtensionFormValues,
} from '../basic-values'

/** The fields for whole numbers, as text, with the values of a new queue. */
const DEFAULT_NUMBERS = {
  max_no_answer: '50',
  busy_delay_time: '10',
  reject_delay_time: '10',
  wrap_up_time: '10',
  no_answer_delay_time: '160',
  max_ring_duration: '8',
  queue_max_callers: '50',
  max_wait_time: '600',
  position_announcement_frequency: '30',
}
type NumberField = keyof typeof DEFAULT_NUMBERS

/**
 * The omitted keys are those whose form type differs from the request type, or that the basic
 * values already define.
 */
type QueueValues = BasicExtensionFormValues &
  Record<NumberField, string> &
  Omit<
    CallQueueRequestBody,
    keyof BasicExtensionFormValues | NumberField | 'periodic_announcements_enable' | 'call_queue_members'
  > & {
    periodic_announcements_enable: boolean
    call_queue_members: SelectionChanges
  }

export type CallQueueDetails = ExtensionDetailsOf<typeof ExtensionType.CallQueue>

interface QueueDefaults {
  name: string
  number: string
  /** The default hold music. */
  playlistId: number | null
}

export function toCallQueueFormValues(
  queue: CallQueueDetails | undefined,
  defaults: QueueDefaults,
): QueueValues {
  const numbers = { ...DEFAULT_NUMBERS }
  // For a stored queue each default is replaced, even by nothing: a null becomes an empty text,
  // not the default, while 0 becomes '0'.
  for (const field of NUMBER_FIELDS) if (queue) numbers[field] = String(queue[field] ?? '')
  // The default playlist is for new queues only. A stored queue without a playlist keeps null, so
  // that opening it doesn't select one.
  return {
    ...toBasicExtensionFormValues(queue, defaults),
    ...numbers,
    ring_strategy: queue?.ring_strategy ?? QUEUE_RING_STRATEGIES[0],
    pre_call_announcement: queue?.pre_call_announcement ?? null,
    playlist_id: (queue ? queue.playlist_id : defaults.playlistId) ?? null,
    queue_timeout_destination: queue?.queue_timeout_destination ?? null,
    queue_escape_destination: queue?.queue_escape_destination ?? null,
    periodic_announcements_enable: Boolean(queue?.periodic_announcements_enable),
    periodic_announcement_message: queue?.periodic_announcement_message ?? null,
    call_queue_members: NO_SELECTION_CHANGES,
  }
}

export function toCallQueueBody(values: QueueValues, members: readonly number[]): CallQueueRequestBody {
  // The order matters: the spread values still hold text, a boolean and selection changes, and the
  // later keys replace them with what the service takes.
  return {
    ...values,
    ...toBasicExtensionBody(values),
    max_no_answer: toNumber(values.max_no_answer),
    busy_delay_time: toNumber(values.busy_delay_time),
    reject_delay_time: toNumber(values.reject_delay_time),
    wrap_up_time: toNumber(values.wrap_up_time),
    no_answer_delay_time: toNumber(values.no_answer_delay_time),
    max_ring_duration: toNumber(values.max_ring_duration),
    queue_max_callers: toNumber(values.queue_max_callers),
    max_wait_time: toNumber(values.max_wait_time),
    position_announcement_frequency: toNumber(values.position_announcement_frequency),
    periodic_announcements_enable: toNumericFlag(values.periodic_announcements_enable),
    call_queue_members: applySelectionChanges(members, values.call_queue_members),
  }
}

const NUMBER_FIELDS = Object.keys(DEFAULT_NUMBERS) as NumberField[]

/**
 * An empty text needs its own case because Number('') is 0. So '50' becomes 50, '0' becomes 0, and
 * a null that was loaded as '' is sent as null again.
 */
function toNumber(text: string): number | null {
  return text === '' ? null : Number(text)
}
