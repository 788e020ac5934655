/** The PBX doesn't accept the phone's credentials, or only in a way that the phone lacks. */
export class SignInRefusedError extends Error {}
