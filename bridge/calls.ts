// A call as all windows know it.

export type CallStatus = 'INITIAL' | 'CONNECTING' | 'RINGING' | 'CONNECTED' | 'ENDING_CALL' | 'ENDED'
/** Whether a call is the app's own or only seen on a desk phone. */
type CallSource = 'softphone' | 'deskphone'

export interface PhoneCall {
  /** The same for the softphone and the desk phone, so that a call known from both is one. */
  callUuid: string
  status: CallStatus
  /** The number on the other end. */
  number: string
  name: string | null
  /** When an inbound call was first listed, or an outbound one was answered. */
  startTime: Date | null
  /** When the call was answered. Every duration that is shown counts from here. */
  answeredAt?: Date
  isOnHold: boolean
  /** A request to hold or resume is on its way. */
  isHoldPending?: boolean
  isMuted: boolean
  /** The call is answered, but no sound can flow yet. */
  isAwaitingMedia?: boolean
  /** The remote party is heard before it answers, so the app's ringback tone is silent. */
  hasEarlyMedia?: boolean
  callSource: CallSource
  direction: 'inbound' | 'outbound'
  isPageOrIntercom?: boolean
  /** The call fetches a parked one. */
  isUnparked?: boolean
  /** Exactly as the invitation gave it. */
  sipCallerId?: { number: string | null; name: string | null }
  contactInfo?: CallContact
  /** The number of the office that was dialled, and the extension that rings. */
  destinationNumber?: string
  extensionNumber?: string
  extensionName?: string
  /** A preview of the popup: nobody is on the line. */
  isExample?: boolean
}

/** The caller's contact, as a desk phone's call brings it. */
export interface CallContact {
  version: number
  phone_number: string
  contact_external_id: string
  /** Of version 2. */
  full_name?: string
  given_name?: string
  preferred_name?: string
  /** The practice software that knows the contact, the one that counts first. */
  sources?: { id: number }[]
  external_identifiers?: ExternalIdentifier[]
  /** Of the other versions. */
  name?: { full: string; first?: string; preferred?: string }
  [field: string]: unknown
}

/** How one source of contacts knows a patient. */
export interface ExternalIdentifier {
  source_fk_id: number
  contact_status?: string | null
  external_id_value?: string | null
  patient_display_id?: string | null
  [field: string]: unknown
}
