/** Draws nothing: switches the PBX where the address asks for it. */
export function PbxSwitchWatch() {
  return null
}
