import { expect, it } from 'vitest'
import { getMissingTranslationErrors, getStructureErrors, type SourceFile } from './house'

const toSources = (files: Record<string, string>): SourceFile[] =>
  Object.entries(files).map(([path, text]) => ({ path, text }))

it.each<[string, Record<string, string>, string[]]>([
  [
    'a layer that imports a higher one',
    {
      'renderer/core/http/transport.ts': "import { Button } from '@/ui/button/button'\nButton()",
      'renderer/ui/button/button.tsx': 'export const Button = () => null',
    },
    ['renderer/core/http/transport.ts imports renderer/ui/button/button.tsx: core is a lower layer than ui'],
  ],
  [
    'a feature that imports a private file of another one',
    {
      'renderer/phone/dial.ts':
        "import { draw } from '@/history/calls/draw'\nimport { open } from '@/history/door'\ndraw(open)",
      'renderer/history/calls/draw.ts': 'export function draw() {}',
      'renderer/history/door.ts': 'export const open = 1',
    },
    [
      'renderer/phone/dial.ts imports renderer/history/calls/draw.ts: the sub-folders of renderer/history are private',
    ],
  ],
  [
    'a private folder of a feature in a group',
    {
      'renderer/inbox/texts/page.ts':
        "import { count } from '@/inbox/faxes/count'\nimport { row } from '@/inbox/faxes/list/row'\nrow(count)",
      'renderer/inbox/faxes/count.ts': 'export const count = 1',
      'renderer/inbox/faxes/list/row.ts': 'export function row() {}',
    },
    [
      'renderer/inbox/texts/page.ts imports renderer/inbox/faxes/list/row.ts: the sub-folders of renderer/inbox/faxes are private',
    ],
  ],
  [
    'a cycle between two folders whose files have none',
    {
      'renderer/phone/a.ts': "import { b } from '@/inbox/b'\nb()",
      'renderer/inbox/b.ts': 'export const b = () => 1',
      'renderer/inbox/c.ts': "import { d } from '@/phone/d'\nd()",
      'renderer/phone/d.ts': 'export const d = () => 1',
    },
    ['import cycle between folders: renderer/phone → renderer/inbox → renderer/phone'],
  ],
  [
    'an export that no file imports and that is not marked @public',
    {
      'renderer/core/events/bus.ts':
        'export const tested = 1\nexport interface Idle { a: 1 }\n/** @public */\nexport const awaited = 1',
      'renderer/core/events/bus.test.ts': "import { tested } from './bus'\ntested",
    },
    ['renderer/core/events/bus.ts exports Idle, but no file imports it'],
  ],
  [
    'an export that is still marked @public although another file imports it',
    {
      'renderer/core/events/bus.ts': '/** Sends an event. @public */\nexport const send = 1',
      'renderer/core/events/log.ts': "import { send } from './bus'\nsend",
    },
    ['renderer/core/events/bus.ts marks send as @public, but renderer/core/events/log.ts imports it'],
  ],
  [
    'an unused export beside a folder that is imported as a whole',
    {
      'renderer/app/kit/page.ts': "import.meta.glob<Samples>('./families/*.tsx', { eager: true })",
      'renderer/app/kit/families/menus.tsx': 'export const samples = 1',
      'renderer/app/kit/families/menus/rows.tsx': 'export const rows = 1',
    },
    ['renderer/app/kit/families/menus/rows.tsx exports rows, but no file imports it'],
  ],
  [
    'code that renderer and shell share outside of bridge/',
    {
      'renderer/core/platform/bridge.ts': "import { CHANNELS } from '../../../bridge/channels'\nCHANNELS",
      'renderer/core/platform/wrong.ts': "import { lock } from '../../../shell/lock'\nlock",
      'bridge/channels.ts': "import { lock } from '../shell/lock'\nexport const CHANNELS = lock",
      'shell/lock.ts': 'export const lock = 1',
    },
    [
      'renderer/core/platform/wrong.ts imports shell/lock.ts: renderer and shell share only bridge/',
      'bridge/channels.ts imports shell/lock.ts: bridge/ imports nothing from the programs that share it',
    ],
  ],
])('finds %s', (_, files, breaches) => {
  const messages = getStructureErrors(toSources(files)).map(breach => breach.split('; ')[0])
  expect(messages).toEqual(breaches)
})

it('finds a text that a language lacks', () => {
  const complete = { call: { end: 'End', hold: 'Hold' } }
  const tables = { en: complete, es: complete, 'fr-CA': complete, ko: complete, ne: complete }
  expect(getMissingTranslationErrors({ ...tables, te: { call: { end: 'End' } } })).toEqual([
    expect.stringContaining('locales/te.json has no call.hold'),
  ])
})
