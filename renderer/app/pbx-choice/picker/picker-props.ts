import type { PbxSummary } from '@/core/service/pbxes'

export interface PbxPickerProps {
  currentPbxId?: number | undefined
  /** Called with the selected PBX. The picker doesn't switch to it. */
  onSelect: (pbx: PbxSummary) => void
  /** The id of the element that labels the list. Without it, the label is "All PBXs". */
  listLabelledBy?: string
}
