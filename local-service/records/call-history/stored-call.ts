import type { CallRecord } from '@/core/service/calls'

/** A call as it is stored. The address of its recording is signed for each response. */
export interface StoredCall extends Omit<CallRecord, 'pbx' | 'recording_url'> {
  pbx_id: number
  is_recorded: boolean
  is_externally_transferred: boolean
  office_score: number
  /** The assistants that took part in the call. */
  voip_profile_ids: number[]
}

export function toIsoText(time: number): string {
  return new Date(time).toISOString()
}
