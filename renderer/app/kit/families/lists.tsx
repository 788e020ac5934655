/*
 * Exercises the list components with 10,000 made-up calls that are built once and shared by the
 * list, the table and the voicemail page. The page is the one sample with real interaction:
 * choosing a row stores its index, hides the list panel and fills the header and detail from the
 * call at that index. Another sample draws 50 of the same rows without a scrolling list, and the
 * single list items are variations of one base object.
 */
import { Archive, Phone, Star, Trash2, Voicemail } from 'lucide-react'
import { useState } from 'react'
import { noop } from '@/core/page/noop'
import { ColorDot } from '@/ui/badge/color-dot'
import { IconButton, IconButtonVariant } from '@/ui/button/icon-button'
import { VantriButton } from '@/ui/button/vantri-button'
import { DateTimeCell } from '@/ui/list/date-time-cell'
import { ListItem } from '@/ui/list/list-item'
import { useListPanelToggle } from '@/ui/list/list-panel'
import { ListPanelToggleButton } from '@/ui/list/list-panel-toggle-button'
import { ResponsivePage } from '@/ui/list/responsive-page'
import { ScrollingList } from '@/ui/list/scrolling-list'
import { ScrollingTable } from '@/ui/list/scrolling-table'
import { SortableColumnHeader } from '@/ui/list/sortable-column-header'
import { CenteredMessage } from '@/ui/text/centered-message'
import type { SamplesByComponent } from '../samples'

/**
 * The names mix scripts, accents and lengths, so that rows are not all of one simple shape.
 */
const NAMES = ['Sita Rai', 'Anna Bell', 'José Álvarez', '김민준', 'Bright Smile Dental']

/**
 * Ids start at 1, names repeat every five rows and every third row is unread. Index 3, for
 * example, gives id 4, the fourth name and an unread mark, and index 7 gives id 8, the third name
 * and none. The array lives outside the components, so it stays the same object across renders.
 */
const calls = Array.from({ length: 10_000 }, (_, index) => ({
  id: index + 1,
  name: NAMES[index % NAMES.length],
  isUnread: index % 3 === 0,
}))
/**
 * Derived from the data, so a field added above reaches the row renderers without a second edit.
 */
type Call = (typeof calls)[number]

/**
 * The name doubles as React key and tooltip, so it has to be unique.
 */
const ACTIONS = [
  { icon: Phone, name: 'Call' },
  { icon: Star, name: 'Keep' },
  { icon: Archive, name: 'Archive' },
  { icon: Trash2, name: 'Delete' },
]

/**
 * Has the signature that ScrollingList expects of its row builder, with the index unused. That is
 * why FiftyRows can call it with 0 for every row. Each row mounts four icon buttons, which makes
 * it a fairly heavy one.
 */
function renderRowWithActions(_index: number, { id, name }: Call) {
  return (
    <div style={{ display: 'flex', alignItems: 'center', gap: '0.25rem', padding: '0.25rem 0.75rem' }}>
      <span style={{ flex: 1 }}>
        {id} {name}
      </span>
      {ACTIONS.map(action => (
        <IconButton
          key={action.name}
          size="sm"
          variant={IconButtonVariant.Default_100}
          actionIcon={action.icon}
          tooltipText={action.name}
        />
      ))}
    </div>
  )
}

/** Renders 50 rows at once, for `npm run bench`. */
function FiftyRows() {
  // Starts hidden, so that one click mounts all 50 rows, with their 200 buttons, in a single
  // update. The next click removes them, and the draw can be repeated.
  const [isShown, setIsShown] = useState(false)
  return (
    <>
      <VantriButton onClick={() => setIsShown(!isShown)}>Draw 50 rows</VantriButton>
      {isShown && calls.slice(0, 50).map(call => <div key={call.id}>{renderRowWithActions(0, call)}</div>)}
    </>
  )
}

/**
 * The wrapper has a fixed height because the scrolling list inside fills the space it is given and
 * needs a limit to scroll within.
 */
function VoicemailPage() {
  // Holds an index into calls, not an id, and undefined means that nothing is chosen yet.
  const [selected, setSelected] = useState<number>()
  const { togglePanelVisibility } = useListPanelToggle()
  // Passes an explicit false, so choosing a row hides the panel whatever its state was, and never
  // flips it open.
  const selectVoicemail = (index: number) => {
    setSelected(index)
    togglePanelVisibility(false)
  }
  // Without a selection this reads calls[-1], which is undefined in JavaScript, and the header and
  // detail fall back to their texts. The ?? matters for the first row: index 0 is kept and gives
  // "Voicemail 1".
  const call = calls[selected ?? -1]
  return (
    <div style={{ width: '56rem', maxWidth: '100%', height: '28rem' }}>
      <ListPanelToggleButton />
      <ResponsivePage
        header={<h3 style={{ marginLeft: '1.5rem' }}>{call?.name ?? 'Voicemails'}</h3>}
        quickActionButtons={ACTIONS.map(({ icon, name }) => (
          <IconButton
            key={name}
            actionIcon={icon}
            variant={IconButtonVariant.Default_100}
            tooltipText={name}
          />
        ))}
        listPanel={
          <ScrollingList
            style={{ flex: 1 }}
            itemData={calls}
            selectedItemIndex={selected}
            showLoaderFooter={false}
            onBuildItemContent={(index, { name, id, isUnread }, isSelected) => (
              <ListItem
                title={name}
                subTitle={`Extension ${id}`}
                date="May 9"
                time="0:42"
                shouldShowUnreadDot={isUnread}
                activated={isSelected}
                onClick={() => selectVoicemail(index)}
              />
            )}
          />
        }
        detailPanel={<CenteredMessage message={call ? `Voicemail ${call.id}` : 'No Voicemail Selected'} />}
      />
    </div>
  )
}

/**
 * The base for the ListItem samples. The one to read only does not spread it, since it must have
 * no onClick, date or time.
 */
const item = { title: 'Sita Rai', subTitle: '+1 555 0100', date: 'May 9', time: '9:41 AM', onClick: noop }

/**
 * In the table, the three column widths, the three headers and the three cells of a row must agree
 * in number and order. Its selected index 1 is the second call, id 2. For list items the unread
 * dot has three cases, left out, true and null, so null must not be tidied away as if it meant the
 * same as leaving it out. The fax style is marked as const, or it would widen to string on its way
 * through Object.entries.
 */
export const samples: SamplesByComponent = {
  ResponsivePage: { 'of voicemails': <VoicemailPage /> },
  ScrollingList: {
    'of 10,000 rows': (
      <ScrollingList
        style={{ width: '24rem', maxWidth: '100%', height: '24rem' }}
        itemData={calls}
        onBuildItemContent={renderRowWithActions}
        itemSpacing="0.25rem"
      />
    ),
    'rendered at once': <FiftyRows />,
  },
  ScrollingTable: {
    'of 10,000 rows': (
      <div style={{ width: '32rem', maxWidth: '100%', height: '24rem' }}>
        <ScrollingTable
          label="People"
          columnWidths="6rem 1fr 6rem"
          headers={
            <>
              <SortableColumnHeader field="id" label="Number" ordering="id" onOrderingChange={noop} />
              <th scope="col">Name</th>
              <th scope="col">Date</th>
            </>
          }
          itemData={calls}
          selectedItemIndex={1}
          onRowClick={noop}
          onBuildItemContent={(_index, { id, name }) => (
            <>
              <td>{id}</td>
              <td>{name}</td>
              <td>
                <DateTimeCell moment="2024-05-09T09:41:00Z" />
              </td>
            </>
          )}
        />
      </div>
    ),
  },
  ListItem: Object.fromEntries(
    Object.entries({
      plain: item,
      unread: { ...item, shouldShowUnreadDot: true },
      selected: { ...item, activated: true },
      'without a dot': { ...item, shouldShowUnreadDot: null },
      'of a fax': { ...item, styleType: 'fax' as const, Thumbnail: <Voicemail style={{ margin: 8 }} /> },
      'of long texts': { ...item, title: NAMES.join(', '), subTitle: NAMES.join(', ') },
      'to read only': { title: 'Sita Rai', subTitle: '+1 555 0100' },
    }).map(([state, properties]) => [
      state,
      <div key={state} style={{ width: '20rem' }}>
        <ListItem {...properties} />
      </div>,
    ]),
  ),
  ColorDot: { 'of a chart': <ColorDot radius={6} color="var(--brand-solid)" margin={4} /> },
}
