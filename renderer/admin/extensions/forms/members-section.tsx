import { useQuery } from '@tanstack/react-query'
import { useCallback, useMemo } from 'react'
import { allExtensionsQuery, fetchDeletedExtensionIds, isInactiveExtension } from '@/core/records/extensions'
import { ExtensionType } from '@/core/service/extension-records'
import type { Extension } from '@/core/service/extensions'
import { DetailSection } from '@/ui/card/detail-section'
import { createSingleFieldChange, type FormBinding } from '@/ui/fields/form-fields'
import {
  applySelectionChanges,
  type SelectionChanges,
  toggleSelectionChange,
} from '@/ui/fields/selection-changes'
import { QueryContent } from '@/ui/placeholder/query-content'
import { ExtensionPickList } from './extension-pick-list'

interface MembersSectionProps<Name extends string> {
  form: FormBinding<Record<Name, SelectionChanges>>
  name: Name
  /** Ids of the stored members. */
  stored: readonly number[]
  pbxId: number
  title: string
  noun: string
  maxCount?: number
}

/** The members of a ring group or call queue. */
export function ExtensionMembersSection<Name extends string>({
  form: { values, change },
  name,
  stored,
  pbxId,
  title,
  ...list
}: MembersSectionProps<Name>) {
  const lines = useQuery({ ...allExtensionsQuery(pbxId), select: listLines })
  const selectionChanges = values[name]
  const assignedIds = useMemo(
    () => applySelectionChanges(stored, selectionChanges),
    [stored, selectionChanges],
  )
  const toggleMember = useCallback(
    (id: number) =>
      change(createSingleFieldChange(name, toggleSelectionChange(stored, selectionChanges, id))),
    [change, name, stored, selectionChanges],
  )
  return (
    <DetailSection title={title}>
      <QueryContent query={lines}>
        {({ items, labels }) => (
          <ExtensionPickList
            {...list}
            items={items}
            otherLabels={labels}
            isListComplete
            assignedIds={assignedIds}
            onToggle={toggleMember}
          />
        )}
      </QueryContent>
    </DetailSection>
  )
}

/** Resolves to the ids of lines that still exist: the service rejects all members if one of them was deleted. */
export async function filterExistingLineIds(pbxId: number, lineIds: readonly number[]): Promise<number[]> {
  const deletedIds = await fetchDeletedExtensionIds(pbxId, lineIds)
  return lineIds.filter(id => !deletedIds.has(id))
}

/** Returns the active lines, which can be added, and the labels of all lines, which may already be members. */
function listLines(extensions: Extension[]) {
  const lines = extensions.filter(({ type }) => type === ExtensionType.Line).map(toExtensionOption)
  return {
    items: lines.filter(({ isActive }) => isActive),
    labels: new Map(lines.map(({ id, label }) => [id, label])),
  }
}

export function toExtensionOption(extension: Extension) {
  const { id, number, name } = extension
  return { id, label: name ? `${number} — ${name}` : number, isActive: !isInactiveExtension(extension) }
}
