import type { PbxSummary } from '@/core/service/pbxes'

export interface PbxPickerProps {
  currentPbxId?: number | undefined
  /** Told the chosen PBX; what follows is the caller's. */
  onSelect: (pbx: PbxSummary) => void
  /** The id of what names the list; it is "All PBXs" otherwise. */
  listLabelledBy?: string
}
