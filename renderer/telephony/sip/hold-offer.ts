// A call is put on hold by changing the audio direction in the session description.
const HAS_DIRECTION = /a=(?:sendrecv|sendonly|recvonly|inactive)/
const MEDIA_LINE = /^m=[^\r\n]*\r\n/gm

/** Returns the description with the direction that holds or resumes the call. Answers stay unchanged. */
export async function getDescriptionWithHoldDirection(
  description: RTCSessionDescriptionInit,
  isOnHold: boolean,
): Promise<RTCSessionDescriptionInit> {
  const { sdp, type } = description
  if (!sdp || !type) throw new Error('Invalid SDP: missing sdp or type')
  if (type === 'answer') return description
  const direction = isOnHold ? 'a=sendonly\r\n' : 'a=sendrecv\r\n'
  const offer = HAS_DIRECTION.test(sdp)
    ? sdp.replace(/^a=(?:sendrecv|sendonly|recvonly|inactive)\r\n/gm, direction)
    : sdp.replace(MEDIA_LINE, line => line + direction)
  return { type, sdp: offer }
}
