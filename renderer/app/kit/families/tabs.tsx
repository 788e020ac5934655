/*
 * Shows a tab list with a matching tab panel, once with arrow keys and once without, each with its
 * own selection.
 */
import { useId, useState } from 'react'
import { getTabId, getTabPanelId, TabList } from '@/ui/tabs/tab-list'
import type { SamplesByComponent } from '../samples'

const TABS = ['overview', 'notes', 'figures'] as const

export const samples: SamplesByComponent = {
  TabList: {
    'one stop of the keyboard': <TabListSample />,
    'a stop for each tab': <TabListSample hasArrowKeys={false} />,
  },
}

function TabListSample({ hasArrowKeys = true }) {
  // Both samples are on the page together, so each needs its own prefix to keep the ids of tabs
  // and panels distinct.
  const id = useId()
  const [selected, setSelected] = useState<(typeof TABS)[number]>('overview')
  return (
    <div>
      <TabList
        {...{ id, selectedTab: selected, hasArrowKeys }}
        label="A call"
        tabs={TABS}
        onSelect={setSelected}
        renderTab={tab => tab}
      />
      <p role="tabpanel" id={getTabPanelId(id, selected)} aria-labelledby={getTabId(id, selected)}>
        The {selected} of the call.
      </p>
    </div>
  )
}
