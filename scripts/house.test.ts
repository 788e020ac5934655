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
        "import { draw } from '@/inbox/fax/draw'\nimport { open } from '@/inbox/door'\ndraw(open)",
      'renderer/inbox/fax/draw.ts': 'export function draw() {}',
      'renderer/inbox/door.ts': 'export const open = 1',
    },
    ['renderer/phone/dial.ts imports renderer/inbox/fax/draw.ts: only renderer/inbox enters its rooms'],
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
    'the shell and the pages share the contract alone',
    {
      'renderer/core/platform/bridge.ts':
        "import { CHANNELS } from '../../../shell/bridge/contract'\nCHANNELS",
      'renderer/core/platform/wrong.ts': "import { lock } from '../../../shell/lock'\nlock",
      'shell/bridge/contract.ts': 'export const CHANNELS = 1',
      'shell/lock.ts': 'export const lock = 1',
    },
    [
      'renderer/core/platform/wrong.ts imports shell/lock.ts: pages and shell share shell/bridge/contract.ts alone',
    ],
  ],
])('finds %s', (_, files, breaches) => {
  expect(findBreaches(house(files))).toEqual(breaches)
})
