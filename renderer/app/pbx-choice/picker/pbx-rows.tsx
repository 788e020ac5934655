import type { PbxSummary } from '@/core/service/pbxes'
import type { Row } from '@/ui/menu/row'

/** What the picker's list shows of these PBXs. The same one may stand in two sections. */
export function drawPbxRows(pbxes: PbxSummary[], currentPbxId: number | undefined, section?: string): Row[] {
  return pbxes.map(({ id, name }) => ({
    key: `${section} ${id}`,
    content: name,
    isSelected: id === currentPbxId,
    isCurrent: id === currentPbxId,
    section,
  }))
}
