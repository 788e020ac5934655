/** The query parameter with the id of the PBX that a page belongs to. */
export const PBX_ID_PARAMETER = 'pbx_id'

/** Returns the PBX id, or undefined if the text isn't a positive integer. */
export function parsePbxId(text: string | null): number | undefined {
  const id = Number(text)
  return text && /^\d+$/.test(text) && Number.isSafeInteger(id) && id > 0 ? id : undefined
}
