import type { PbxSummary } from '@/core/service/pbxes'
import type { MenuRowDefinition } from '@/ui/menu/menu-row'

/** Returns a row for each PBX. The keys include the section, because a PBX may be in two sections of a list. */
export function toPbxMenuRows(
  pbxes: PbxSummary[],
  currentPbxId: number | undefined,
  section?: string,
): MenuRowDefinition[] {
  return pbxes.map(({ id, name }) => ({
    key: `${section} ${id}`,
    content: name,
    isSelected: id === currentPbxId,
    isCurrent: id === currentPbxId,
    section,
  }))
}
