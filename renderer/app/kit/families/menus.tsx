/*
 * Shows menus that open from a button, from an icon and on hover, and a filter with one option
 * pressed. The item lists are constants shared between samples, and they differ in shape to cover
 * plain text, composed rows and a long list. Only the filter keeps a choice in state; the other
 * menus are given no handler here, so choosing an item has no effect outside the menu.
 */
import { CalendarDays, Check, ChevronDown, EllipsisVertical, LogOut, Voicemail } from 'lucide-react'
import { useState } from 'react'
import { ButtonVariant } from '@/ui/button/vantri-button'
import { DetailSection } from '@/ui/card/detail-section'
import type { MenuItemDefinition } from '@/ui/menu/anchored-menu'
import { FilterMenu } from '@/ui/menu/filter-menu'
import { HoverPreviewButton } from '@/ui/menu/hover-preview-button'
import { IconMenuButton } from '@/ui/menu/icon-menu-button'
import { MenuButton, ReportingDropdownButton } from '@/ui/menu/menu-button'
import { MenuListItem } from '@/ui/menu/menu-list-item'
import type { SamplesByComponent } from '../samples'

/**
 * One text fills all three fields. The buttons that use these items are given no label of their
 * own, so the buttonLabel is what an item offers for the button's text.
 */
const ranges: MenuItemDefinition[] = ['Today', 'Yesterday', 'Last 7 Days', 'Last 30 Days'].map(text => ({
  value: text,
  buttonLabel: text,
  content: text,
}))

/**
 * These items have no buttonLabel, and their menus name themselves by a label or a tooltip
 * instead. Content may be a string or an element, and the two are mixed here on purpose of
 * comparison. The download entry stays in the list but is marked as not clickable.
 */
const account: MenuItemDefinition[] = [
  { value: 'settings', content: 'Settings' },
  {
    value: 'pbx',
    content: <MenuListItem primaryText="Switch PBX" secondaryText="Bright Smile Dental" />,
  },
  { value: 'download', content: 'Download App', clickDisabled: true },
  {
    value: 'logout',
    content: <MenuListItem primaryText="Log Out" isDestructive leftContent={<LogOut size={16} />} />,
  },
]

/**
 * Values are numbers here, from 1 to 500, where the other lists use strings. All 500 elements are
 * created at load, but their components run only when a menu renders them.
 */
const extensions: MenuItemDefinition[] = Array.from({ length: 500 }, (_, index) => ({
  value: index + 1,
  content: <MenuListItem primaryText={`Extension ${index + 1}`} rightContent={<Check size={16} />} />,
}))

/**
 * The filter is controlled: onChange is the state setter itself, so it has to be called with an
 * option's value.
 */
function InboxFilter() {
  // Must equal one of the option values below, or no option would match at the start.
  const [filter, setFilter] = useState('all')
  const options = [
    { value: 'all', label: 'All' },
    { value: 'unread', label: 'Unread' },
    { value: 'saved', label: 'Saved' },
  ]
  return (
    <div style={{ width: '20rem' }}>
      <FilterMenu ariaLabel="Voicemails" options={options} selectedFilter={filter} onChange={setFilter} />
    </div>
  )
}

/**
 * The width is given as a CSS length in most menus and as a bare number in the report one, so both
 * forms have to keep working.
 */
export const samples: SamplesByComponent = {
  MenuButton: {
    'of options': (
      <MenuButton
        variant={ButtonVariant.Default_200}
        leftIcon={CalendarDays}
        tooltipLabel="Select a date range"
        items={ranges}
        menuOptions={{ width: '18.75rem' }}
      />
    ),
    'of actions': (
      <MenuButton
        label="Anna Bell"
        rightIcon={ChevronDown}
        items={account}
        menuOptions={{ width: '14.5rem' }}
      />
    ),
    'of 500 rows': <MenuButton label="Extensions" items={extensions} menuOptions={{ width: '16rem' }} />,
    'in reports': (
      <ReportingDropdownButton
        variant={ButtonVariant.Default_200}
        items={ranges}
        menuOptions={{ width: 200 }}
      />
    ),
  },
  IconMenuButton: {
    'with a tooltip': <IconMenuButton icon={EllipsisVertical} tooltipText="More" items={account} />,
  },
  HoverPreviewButton: {
    'of a voicemail': (
      <HoverPreviewButton
        actionIcon={Voicemail}
        tooltipText="Voicemail"
        preview={<DetailSection title="Voicemail">Could you call me back, please?</DetailSection>}
      />
    ),
  },
  FilterMenu: { 'one pressed': <InboxFilter /> },
}
