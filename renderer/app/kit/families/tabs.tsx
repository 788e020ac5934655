import { useId, useState } from 'react'
import { getTabId, getTabPanelId, TabList } from '@/ui/tabs/tab-list'
import type { ComponentSamples } from '../samples'

const TABS = ['overview', 'notes', 'figures'] as const

export const samples: ComponentSamples = {
  TabList: {
    'one stop of the keyboard': <Example />,
    'a stop for each tab': <Example hasArrowKeys={false} />,
  },
}

function Example({ hasArrowKeys = true }) {
  const id = useId()
  const [chosen, choose] = useState<(typeof TABS)[number]>('overview')
  return (
    <div>
      <TabList
        {...{ id, selectedTab: chosen, hasArrowKeys }}
        label="A call"
        tabs={TABS}
        onSelect={choose}
        renderTab={tab => tab}
      />
      <p role="tabpanel" id={getTabPanelId(id, chosen)} aria-labelledby={getTabId(id, chosen)}>
        The {chosen} of the call.
      </p>
    </div>
  )
}
