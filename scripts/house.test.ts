import { expect, it } from 'vitest'
import { findBreaches, type SourceFile } from './house'

const house = (files: Record<string, string>): SourceFile[] =>
  Object.entries(files).map(([path, text]) => ({ path, text }))

it.each<[string, Record<string, string>, string[]]>([
  [
    'a floor that imports the one above',
    {
      'renderer/core/http/transport.ts': "import { Button } from '@/ui/button/button'\nButton()",
      'renderer/ui/button/button.tsx': 'export const Button = () => null',
    },
    ['renderer/core/http/transport.ts imports renderer/ui/button/button.tsx: core stands below ui'],
  ],
  [
    'a part that enters another part’s room',
    {
      'renderer/phone/dial.ts':
        "import { draw } from '@/history/calls/draw'\nimport { open } from '@/history/door'\ndraw(open)",
      'renderer/history/calls/draw.ts': 'export function draw() {}',
      'renderer/history/door.ts': 'export const open = 1',
    },
    ['renderer/phone/dial.ts imports renderer/history/calls/draw.ts: only renderer/history enters its rooms'],
  ],
  [
    'a room inside a part of a big part',
    {
      'renderer/inbox/texts/page.ts':
        "import { count } from '@/inbox/faxes/count'\nimport { row } from '@/inbox/faxes/list/row'\nrow(count)",
      'renderer/inbox/faxes/count.ts': 'export const count = 1',
      'renderer/inbox/faxes/list/row.ts': 'export function row() {}',
    },
    [
      'renderer/inbox/texts/page.ts imports renderer/inbox/faxes/list/row.ts: only renderer/inbox/faxes enters its rooms',
    ],
  ],
  [
    'two folders in a circle, though their files are not',
    {
      'renderer/phone/a.ts': "import { b } from '@/inbox/b'\nb()",
      'renderer/inbox/b.ts': 'export const b = () => 1',
      'renderer/inbox/c.ts': "import { d } from '@/phone/d'\nd()",
      'renderer/phone/d.ts': 'export const d = () => 1',
    },
    ['a circle of folders: renderer/phone → renderer/inbox → renderer/phone'],
  ],
  [
    'an export that nobody uses, not even a test, and that does not say that it waits',
    {
      'renderer/core/events/bus.ts':
        'export const tested = 1\nexport interface Idle { a: 1 }\n/** @public */\nexport const awaited = 1',
      'renderer/core/events/bus.test.ts': "import { tested } from './bus'\ntested",
    },
    ['renderer/core/events/bus.ts exports Idle: nobody uses it'],
  ],
  [
    'a folder that is taken as a whole',
    {
      'renderer/app/kit/page.ts': "import.meta.glob<Samples>('./families/*.tsx', { eager: true })",
      'renderer/app/kit/families/menus.tsx': 'export const samples = 1',
      'renderer/app/kit/families/menus/rows.tsx': 'export const rows = 1',
    },
    ['renderer/app/kit/families/menus/rows.tsx exports rows: nobody uses it'],
  ],
  [
    'the shell and the pages share the bridge alone',
    {
      'renderer/core/platform/bridge.ts': "import { CHANNELS } from '../../../bridge/channels'\nCHANNELS",
      'renderer/core/platform/wrong.ts': "import { lock } from '../../../shell/lock'\nlock",
      'bridge/channels.ts': "import { lock } from '../shell/lock'\nexport const CHANNELS = lock",
      'shell/lock.ts': 'export const lock = 1',
    },
    [
      'renderer/core/platform/wrong.ts imports shell/lock.ts: pages and shell share bridge alone',
      'bridge/channels.ts imports shell/lock.ts: the bridge belongs to neither side',
    ],
  ],
])('finds %s', (_, files, breaches) => {
  const faults = findBreaches(house(files)).map(breach => breach.split('; ')[0])
  expect(faults).toEqual(breaches)
})
