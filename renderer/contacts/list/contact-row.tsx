import { ContactSourceKind } from '@/core/formats/contact-sources'
import { AppRoute } from '@/core/page/app-route'
import type { Contact, ContactSource } from '@/core/service/contacts'
import { getContactName } from '@/people/contacts/contact-details'
import { ExtensionBadge } from '@/ui/badge/extension-badge'
import { ListItem } from '@/ui/list/list-item'
import { HighlightedText } from '@/ui/text/highlighted-text'

interface ContactRowProps {
  contact: Contact
  isSelected: boolean
  search: string
  sources: readonly ContactSource[] | undefined
}

export function ContactRow({ contact, isSelected, search, sources }: ContactRowProps) {
  const source = sources?.find(({ id }) => id === contact.contact_source_id)
  const extension =
    source?.source === ContactSourceKind.Extensions &&
    (contact.primary_phone_number?.number || contact.phone_numbers?.[0]?.number)
  return (
    <ListItem
      to={`${AppRoute.CONTACTS}/${contact.id}`}
      activated={isSelected}
      shouldShowUnreadDot={null}
      title={<HighlightedText query={search}>{getContactName(contact)}</HighlightedText>}
      subTitle={extension && <ExtensionBadge extension={extension} searchTerm={search} size="sm" />}
    />
  )
}
