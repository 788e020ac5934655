import { useAtom } from 'jotai'
import { RESET } from 'jotai/utils'
import type { ReactNode } from 'react'
import { StorageKey } from '@/core/storage/storage-keys'
import { storedAtom } from '@/core/storage/stored-atom'
import { asBoolean, asRecordOf } from '@/core/storage/stored-shapes'
import { DetailRows } from '@/ui/card/detail-rows'
import { CollapsibleSection } from '@/ui/card/folding-section'

/** The collapsed sections by name. They are the same for all numbers. */
const foldedAtom = storedAtom<Readonly<Record<string, boolean>>>(
  StorageKey.PhoneNumbersSections,
  {},
  asRecordOf(asBoolean),
)

interface NumberSectionProps {
  name: string
  title: string
  children: ReactNode
}

/** A section that stays collapsed or open when the user opens another number. */
export function PhoneNumberSection({ name, title, children }: NumberSectionProps) {
  const [folded, setFolded] = useAtom(foldedAtom)
  const remember = (isOpen: boolean) =>
    setFolded(({ [name]: _, ...others }) => {
      if (!isOpen) return { ...others, [name]: true }
      return Object.keys(others).length > 0 ? others : RESET
    })
  return (
    <CollapsibleSection title={title} isOpenAtFirst={!folded[name]} onToggle={remember}>
      <DetailRows>{children}</DetailRows>
    </CollapsibleSection>
  )
}
