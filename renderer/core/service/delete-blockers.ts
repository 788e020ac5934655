/** A record that uses another record, which therefore can't be deleted. */
export interface DeleteBlocker {
  kind: string
  /** The name of the kind, as shown to the user. */
  label: string
  name: string
  resource_type: string
  resource_id: number | string | null
  pbx_id: number
}
