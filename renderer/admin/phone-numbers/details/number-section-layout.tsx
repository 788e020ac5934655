/*
 * Remembers which sections of a number's page are collapsed and wraps the rows of each section in
 * a card that can fold. All sections share one stored atom, so a toggle takes its own `name` out
 * of the record, puts it back if needed and keeps the other names. A name that is missing from the
 * record counts as open.
 */
import { useAtom } from 'jotai'
import { RESET } from 'jotai/utils'
import type { ReactNode } from 'react'
import { StorageKey } from '@/core/storage/storage-keys'
import { createStoredAtom } from '@/core/storage/stored-atom'
import { createStoredRecordParser, parseStoredBoolean } from '@/core/storage/stored-value-parsers'
import { CollapsibleSection } from '@/ui/card/collapsible-section'
import { DetailRows } from '@/ui/card/detail-rows'

/** The collapsed sections by name. They are the same for all numbers. */
const collapsedSectionsAtom = createStoredAtom<Readonly<Record<string, boolean>>>(
  StorageKey.PhoneNumbersSections,
  {},
  createStoredRecordParser(parseStoredBoolean),
)

interface NumberSectionProps {
  name: string
  title: string
  children: ReactNode
}

/** A section that stays collapsed or open when the user opens another number. */
export function PhoneNumberSectionLayout({ name, title, children }: NumberSectionProps) {
  const [collapsedSections, setCollapsedSections] = useAtom(collapsedSectionsAtom)
  const storeVisibility = (isOpen: boolean) =>
    setCollapsedSections(({ [name]: _, ...others }) => {
      // Only collapsed names are kept. From `{ general: true, sms: true }`, opening "general"
      // leaves `{ sms: true }`, and then opening "sms" leaves nothing, so the atom is reset
      // instead of holding an empty record.
      if (!isOpen) return { ...others, [name]: true }
      return Object.keys(others).length > 0 ? others : RESET
    })
  return (
    <CollapsibleSection title={title} isInitiallyOpen={!collapsedSections[name]} onToggle={storeVisibility}>
      <DetailRows>{children}</DetailRows>
    </CollapsibleSection>
  )
}
