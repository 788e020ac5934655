import { Ban, MailOpen, MessageSquare, Move, Pencil, Phone, Printer, RotateCw, Trash2, X } from 'lucide-react'
import type { ComponentProps } from 'react'
import { appI18n } from '@/core/texts/app-i18n'
import { IconButton, IconButtonVariant } from '@/ui/button/icon-button'
import type { IconComponent } from '@/ui/icons/icon-component'

/** The icon and the tooltip of each quick action, which are the same on all pages. */
const QUICK_ACTIONS = {
  newCall: { icon: Phone, text: 'voicemail.tooltip.newCall' },
  newText: { icon: MessageSquare, text: 'voicemail.tooltip.newText' },
  newFax: { icon: Printer, text: 'voicemail.tooltip.newFax' },
  markAsRead: { icon: MailOpen, text: 'voicemail.tooltip.markAsRead' },
  markAsUnread: { icon: MailOpen, text: 'voicemail.tooltip.markAsUnread' },
  delete: { icon: Trash2, text: 'voicemail.tooltip.delete' },
  edit: { icon: Pencil, text: 'voicemail.tooltip.editContact' },
  blockNumber: { icon: Ban, text: 'voicemail.tooltip.blockNumber' },
  unblockNumber: {
    icon: Ban,
    text: 'voicemail.tooltip.unblockNumber',
    variant: IconButtonVariant.Destructive_200,
  },
  resendFax: { icon: RotateCw, text: 'voicemail.tooltip.resendFax' },
  move: { icon: Move, text: 'voicemail.tooltip.move' },
  moveFax: { icon: Move, text: 'voicemail.tooltip.moveFax' },
  close: { icon: X, text: 'voicemail.tooltip.close', variant: IconButtonVariant.Default_100 },
} as const satisfies Record<string, { icon: IconComponent; text: string; variant?: IconButtonVariant }>

interface QuickActionButtonProps extends Omit<ComponentProps<typeof IconButton>, 'actionIcon'> {
  action: keyof typeof QUICK_ACTIONS
}

/**
 * An icon button for an action on the shown record, such as calling its number or deleting it. Without `useTranslation`,
 * tables with such buttons render faster. After a change of the language, the parent renders them again.
 */
export function QuickActionButton({ action, tooltipText, ...button }: QuickActionButtonProps) {
  const { icon, text, ...look } = QUICK_ACTIONS[action]
  return (
    <IconButton
      variant={IconButtonVariant.Default_200}
      {...look}
      {...button}
      tooltipText={tooltipText ?? appI18n.t(text)}
      actionIcon={icon}
    />
  )
}
