import type { PbxSummary } from '@/core/service/pbxes'
import type { MenuRow } from '@/ui/menu/menu-row'

/** Returns the rows of these PBXs. Their keys include the section, because a PBX may be in two of them. */
export function getPbxMenuRows(
  pbxes: PbxSummary[],
  currentPbxId: number | undefined,
  section?: string,
): MenuRow[] {
  return pbxes.map(({ id, name }) => ({
    key: `${section} ${id}`,
    content: name,
    isSelected: id === currentPbxId,
    isCurrent: id === currentPbxId,
    section,
  }))
}
