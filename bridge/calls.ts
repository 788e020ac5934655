// The data of a call that all windows share.

export type CallStatus = 'INITIAL' | 'CONNECTING' | 'RINGING' | 'CONNECTED' | 'ENDING_CALL' | 'ENDED'
/** Whether the app itself carries the call, or only monitors it on a desk phone. */
type CallSource = 'softphone' | 'deskphone'

export interface PhoneCall {
  /** The softphone and the desk phone report the same id for one call, which is therefore listed once. */
  callUuid: string
  status: CallStatus
  /** The number of the remote party. */
  number: string
  name: string | null
  /** When an inbound call was first listed, or an outbound one was answered. */
  startTime: Date | null
  /** When the call was answered. Displayed durations start here. */
  answeredAt?: Date
  isOnHold: boolean
  /** Whether a request to hold or resume the call is pending. */
  isHoldPending?: boolean
  isMuted: boolean
  /** Whether the call is answered but its audio is not connected yet. */
  isAwaitingMedia?: boolean
  /** Whether the remote party sends audio before it answers. The app then plays no ringback tone. */
  hasEarlyMedia?: boolean
  callSource: CallSource
  direction: 'inbound' | 'outbound'
  isPageOrIntercom?: boolean
  /** Whether the user has transferred or parked the call, or a request to do so is in flight. */
  isTransferred?: boolean
  /** Whether the call retrieves a parked one. */
  isUnparked?: boolean
  /** The caller ID of the SIP invitation, unchanged. */
  sipCallerId?: { number: string | null; name: string | null }
  contactInfo?: CallContact
  /** The number of the office that the caller dialed. `extensionNumber` is the extension that rings. */
  destinationNumber?: string
  extensionNumber?: string
  extensionName?: string
  /** Whether this is an invented call that previews the popup. */
  isExample?: boolean
}

/** The remote party's contact, as the realtime events of desk phone calls contain it. */
export interface CallContact {
  version: number
  phone_number: string
  contact_external_id: string
  /** Only in version 2, like `given_name` and `preferred_name`. */
  full_name?: string
  given_name?: string
  preferred_name?: string
  /** The practice software that contains the contact. The first entry has priority. */
  sources?: { id: number }[]
  external_identifiers?: PatientIdentifier[]
  /** Replaces `full_name`, `given_name` and `preferred_name` in all versions except 2. */
  name?: { full: string; first?: string; preferred?: string }
  [field: string]: unknown
}

/** Identifies a patient in one source of contacts. */
export interface PatientIdentifier {
  source_fk_id: number
  contact_status?: string | null
  external_id_value?: string | null
  patient_display_id?: string | null
  [field: string]: unknown
}
