import type { CallRecord } from '@/core/service/calls'

/** As it is kept: the address of its recording is signed anew for each answer. */
export interface KeptCall extends Omit<CallRecord, 'pbx' | 'recording_url'> {
  pbx_id: number
  is_recorded: boolean
  is_externally_transferred: boolean
  office_score: number
  /** The assistants that took part. */
  voip_profile_ids: number[]
}

export function toText(time: number): string {
  return new Date(time).toISOString()
}
