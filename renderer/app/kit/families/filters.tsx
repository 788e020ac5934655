/*
 * Shows a filter button with realistic sections, a search input and the count badges. The sections
 * are plain data, built by small helpers and used as the starting state of each filter sample.
 * When the button reports applied changes, the wrapper stores the new sections and works out the
 * active count from them, so the list and the number always come from one state.
 */
import { Frown, Meh, Smile } from 'lucide-react'
import { useState } from 'react'
import { CountBadge, CountBadgeVariant } from '@/ui/badge/count-badge'
import { FilterButton } from '@/ui/filter/filter-button'
import { countSelectedFilterItems, type FilterSection } from '@/ui/filter/filter-sections'
import type { IconComponent } from '@/ui/icons/icon-component'
import { SearchInput } from '@/ui/search/search-input'
import type { SamplesByComponent } from '../samples'

/**
 * The id joins row and title, which keeps equal titles apart: "Negative" becomes office=Negative
 * in one row and patient=Negative in the other. Icons are matched by position, and an item without
 * one gets no icon key at all, since spreading undefined adds nothing.
 */
const createItems = (row: string, items: string[], icons: IconComponent[] = []) =>
  items.map((title, index) => ({
    id: `${row}=${title}`,
    title,
    isSelected: false,
    ...(icons[index] && { icon: icons[index] }),
  }))

/**
 * The icons must stay in the order of the titles, because only the index ties them together.
 */
const createSentimentItems = (row: string) =>
  createItems(row, ['Negative', 'Neutral', 'Positive'], [Frown, Meh, Smile])
const createDurationItems = (row: string) =>
  createItems(row, ['10 seconds', '1 minute', '5 minutes', '10 minutes'])

/**
 * The optional rule is set per section: Direction and Sentiment have none, Outcome has one-per-row
 * and Duration has its own. Row names passed to the helpers must be unique across sections, or ids
 * would collide.
 */
const SECTIONS: FilterSection[] = [
  {
    id: 'direction',
    title: 'Direction',
    rows: [{ items: createItems('direction', ['Inbound', 'Outbound', 'Internal']) }],
  },
  {
    id: 'outcome',
    rule: 'one-per-row',
    title: 'Outcome',
    rows: [{ items: createItems('outcome', ['Missed', 'Answered']) }],
  },
  {
    id: 'sentiment',
    title: 'Sentiment',
    rows: [
      { title: 'Office', items: createSentimentItems('office') },
      { title: 'Patient', items: createSentimentItems('patient') },
    ],
  },
  {
    id: 'duration',
    rule: 'duration',
    title: 'Duration',
    rows: [
      { title: 'Longer Than', items: createDurationItems('longer') },
      { title: 'Shorter Than', items: createDurationItems('shorter') },
    ],
  },
]

/**
 * Both samples start from the same SECTIONS constant, so changes must arrive as a new list.
 * Editing the items in place would leak into the other sample and give React nothing to notice.
 */
function Filters({ isCompact = false }) {
  const [sections, setSections] = useState<readonly FilterSection[]>(SECTIONS)
  return (
    <FilterButton
      filterData={sections}
      activeFiltersCount={countSelectedFilterItems(sections)}
      onFilterChangesApplied={setSections}
      useQuickActionButton={isCompact}
    />
  )
}

/**
 * The badges are keyed by the variant's name in its table, and each entry shows four sizes side by
 * side; the dot takes no count.
 */
export const samples: SamplesByComponent = {
  FilterButton: {
    labeled: <Filters />,
    compact: <Filters isCompact />,
    loading: <FilterButton isLoading onFilterChangesApplied={() => undefined} />,
  },
  SearchInput: {
    empty: <SearchInput inputLabel="Search calls" placeholder="Search a name or number" />,
    typed: <SearchInput inputLabel="Search faxes" value="(555) 123-4567" />,
  },
  CountBadge: Object.fromEntries(
    Object.entries(CountBadgeVariant).map(([name, variant]) => [
      name,
      <div key={name}>
        <CountBadge count={12} variant={variant} /> <CountBadge count={3} variant={variant} size="sm" />{' '}
        <CountBadge count={3} variant={variant} size="xs" /> <CountBadge variant={variant} size="dot" />
      </div>,
    ]),
  ),
}
