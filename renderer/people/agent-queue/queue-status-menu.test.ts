import { expect, it } from 'vitest'
import { appI18n } from '@/core/texts/app-i18n'
import { getQueueStatusMenuItems } from './queue-status-menu'

const STATUSES = [
  { id: 'lunch', name: 'Lunch', description: '', availability: 'Away' as const },
  { id: 'paper', name: 'Paperwork', description: '', availability: 'Online' as const },
]

it('offers an agent every status except the current one', () => {
  const listItems = (current: string) =>
    getQueueStatusMenuItems(appI18n.t, current, STATUSES)
      .filter(({ hide }) => !hide)
      .map(({ content, section }) => (section ? `${section}: ${content}` : content))
  const paperwork = 'Online: Paperwork'
  const lunch = 'Away: Lunch'
  expect(listItems('IN_QUEUE')).toEqual(['Go Offline', paperwork, lunch])
  expect(listItems('OUT_OF_QUEUE')).toEqual(['In Queue', paperwork, lunch])
  expect(listItems('OFFLINE')).toEqual(['In Queue', paperwork, lunch])
  expect(listItems('lunch')).toEqual(['In Queue', 'Go Offline', paperwork])
  // Before the custom statuses have loaded.
  const [entry] = getQueueStatusMenuItems(appI18n.t, 'IN_QUEUE', undefined).filter(
    ({ clickDisabled }) => clickDisabled,
  )
  expect(entry).toMatchObject({ content: 'Loading', hide: false })
})
