/** Thrown if the PBX rejects the phone's credentials or requires an authentication that the phone doesn't support. */
export class SipAuthenticationError extends Error {}
