/** The parameter of a link that names the PBX to which its page belongs. */
export const PBX_PARAMETER = 'pbx_id'

/** Returns the named PBX, or undefined unless its id is a positive whole number. */
export function parsePbxParameter(text: string | null): number | undefined {
  const id = Number(text)
  return text && /^\d+$/.test(text) && Number.isSafeInteger(id) && id > 0 ? id : undefined
}
