/*
 * Wraps the select components in small stateful samples, because most of them leave the value, the
 * search or the open state to their parent. The wrappers draw on one list of 500 generated people,
 * in one shape with numeric values and one with string ids. Each wrapper keeps its own state, so a
 * choice in one sample doesn't affect another. The `samples` export at the end mounts the wrappers
 * under the captions that the kit page shows.
 */
import { ChevronDown } from 'lucide-react'
import { useState } from 'react'
import { noop } from '@/core/page/noop'
import { VantriButton } from '@/ui/button/vantri-button'
import { ModalDialog } from '@/ui/dialog/modal-dialog'
import { someTextMatchesSearch } from '@/ui/menu/menu-row'
import { PendingValueDots } from '@/ui/placeholder/pending-value-dots'
import { BaseCombobox } from '@/ui/select/base-combobox'
import { Dropdown } from '@/ui/select/dropdown'
import { DropdownSelectButton } from '@/ui/select/dropdown-select-button'
import { MultiDropdown } from '@/ui/select/multi-dropdown'
import { MultiSelectList } from '@/ui/select/multi-select-list'
import { RemoteSearchCombobox } from '@/ui/select/remote-search-combobox'
import { SearchableCombobox } from '@/ui/select/searchable-combobox'
import { SearchableDropdownButton } from '@/ui/select/searchable-dropdown-button'
import { StateProvinceCombobox } from '@/ui/select/state-province-combobox'
import type { SamplesByComponent } from '../samples'

const people = ['Anna Bell', 'José García', 'Kim Min-jun', 'Sita Rai', 'Zoë Müller']
const fewPeople = people.map(name => ({ value: name, content: name }))
/**
 * Repeats the five names and appends a running number, which keeps the labels distinct: index 0
 * gives 'Anna Bell 1', index 5 gives 'Anna Bell 6'.
 */
const manyPeople = Array.from({ length: 500 }, (_, index) => ({
  value: index + 1,
  content: `${people[index % people.length]} ${index + 1}`,
}))
/**
 * Ids are strings here, while `manyPeople` has numeric values. The initial selections below must
 * therefore be strings such as '3'.
 */
const options = manyPeople.map(({ value, content }) => ({ id: String(value), label: content }))

/**
 * Filters and pages on behalf of the button, which receives only the rows to show. An empty term
 * matches everybody, so the menu starts with 25 of 500 rows, and each time the end is reached 25
 * more are added. `loaded` isn't reset by a new search. A count beyond the matches does no harm,
 * because `slice` stops at the end.
 */
function NumberSelect() {
  const [term, setTerm] = useState('')
  const [loaded, setLoaded] = useState(25)
  const found = manyPeople.filter(({ content }) => content.toLowerCase().includes(term.toLowerCase()))
  return (
    <SearchableDropdownButton
      rightIcon={ChevronDown}
      items={found.slice(0, loaded)}
      onSearchChanged={setTerm}
      onScrollEndReached={() => setLoaded(count => count + 25)}
      menuOptions={{ width: '18rem' }}
    />
  )
}

function PersonSelect({ noneOptionLabel }: { noneOptionLabel?: string }) {
  // Selects 'Kim Min-jun 3' at first, the third generated person.
  const [value, setValue] = useState('3')
  return <SearchableCombobox width="16rem" onChange={setValue} {...{ options, value, noneOptionLabel }} />
}

function ColleagueSelect() {
  const [search, find] = useState('')
  // Holds the whole option instead of its id, so the selected label stays known when a later
  // search no longer finds that person.
  const [selected, onSelect] = useState<(typeof options)[number]>()
  // Plays the part of the remote search: it answers within the same render and returns at most 50
  // records. That is why `hasFailed` can be constant.
  const found = options.filter(({ label }) => someTextMatchesSearch(search, label)).slice(0, 50)
  return (
    <RemoteSearchCombobox
      width="16rem"
      records={{ found, search, hasFailed: false, find }}
      getOption={({ id, label }) => ({ key: id, label })}
      texts={{
        searching: 'Searching...',
        failed: 'The users can’t be searched now',
        noMatches: 'No user has this name',
      }}
      {...{ selected, onSelect }}
    />
  )
}

function PeopleList() {
  const [selectedIds, setSelectedIds] = useState(['2'])
  // Removes an id that is present and appends one that isn't: ['2'] becomes ['2', '7'] after
  // toggling '7', then ['7'] after toggling '2'. The updater form works on the latest ids, even if
  // several toggles come before the next render.
  const toggle = (id: string) =>
    setSelectedIds(ids => (ids.includes(id) ? ids.filter(other => other !== id) : [...ids, id]))
  return (
    <div style={{ width: '18rem' }}>
      <MultiSelectList onToggle={toggle} {...{ options, selectedIds }} />
    </div>
  )
}

function RegionSelect({ variant }: { variant: 'phoneNumber' | 'address' }) {
  const [value, setValue] = useState('')
  return (
    <div style={{ width: '16rem' }}>
      <StateProvinceCombobox onValueChange={setValue} {...{ variant, value }} />
    </div>
  )
}

function PeopleDropdown() {
  const [selectedValues, setSelectedValues] = useState<string[]>([])
  return (
    <div style={{ width: '14rem' }}>
      <span id="people-label">People</span>
      <MultiDropdown
        labelledBy="people-label"
        placeholder="Everybody"
        items={options.map(({ id, label }) => ({ value: id, content: label, buttonLabel: label }))}
        maxSelection={3}
        onSelectionChange={setSelectedValues}
        {...{ selectedValues }}
      />
    </div>
  )
}

function ExtensionDialog() {
  const [open, setOpen] = useState(false)
  return (
    <>
      <VantriButton onClick={() => setOpen(true)}>Add Extension Presence</VantriButton>
      <ModalDialog open={open} onClose={() => setOpen(false)} title="Add Extension Presence">
        <Dropdown placeholder="Extension" items={manyPeople} />
        <PeopleList />
      </ModalDialog>
    </>
  )
}

/**
 * Accepts free text and offers matching people as suggestions. Typing opens the list, and choosing
 * a row copies its label into the field and closes the list. While nothing matches, the list stays
 * closed whatever `isOpen` says.
 */
function SuggestionField() {
  const [text, setText] = useState('')
  const [isOpen, setIsOpen] = useState(false)
  // Compares without regard to case, but accents count: 'müller 10' finds the numbers 10, 100 and
  // 105, and 'muller' finds nobody.
  const found = options.filter(({ label }) => label.toLowerCase().includes(text.toLowerCase())).slice(0, 25)
  return (
    <BaseCombobox
      width="16rem"
      placeholder="Any text, or one of these"
      text={text}
      onInput={input => {
        setText(input.value)
        setIsOpen(true)
      }}
      rows={found.map(({ id, label }) => ({ key: id, content: label }))}
      onSelect={index => {
        // The index refers to `found`, from which `rows` is mapped in the same order. Sorting or
        // filtering only one of them would select the wrong person. Without a match at the index
        // the text stays as typed.
        setText(found[index]?.label ?? text)
        setIsOpen(false)
      }}
      isOpen={isOpen && found.length > 0}
      onOpenChange={setIsOpen}
    >
      <PendingValueDots label="Loading..." />
    </BaseCombobox>
  )
}

export const samples: SamplesByComponent = {
  Dropdown: {
    'of a few': (
      <div style={{ width: '14rem' }}>
        <Dropdown placeholder="Select User" items={fewPeople} />
      </div>
    ),
    'of 500': (
      <div style={{ width: '14rem' }}>
        <Dropdown placeholder="Any person" items={manyPeople} />
      </div>
    ),
  },
  MultiDropdown: { 'three of 500': <PeopleDropdown /> },
  'Selects in a dialog': { 'close before it': <ExtensionDialog /> },
  SearchableDropdownButton: { 'searched elsewhere': <NumberSelect /> },
  DropdownSelectButton: {
    'keeps its selection': <DropdownSelectButton items={fewPeople} menuOptions={{ width: '14rem' }} />,
  },
  ListField: { 'with suggestions': <SuggestionField /> },
  RemoteSearchCombobox: { 'searched elsewhere': <ColleagueSelect /> },
  SearchableCombobox: { 'of 500': <PersonSelect />, 'with none': <PersonSelect noneOptionLabel="No user" /> },
  StateProvinceCombobox: {
    'of addresses': <RegionSelect variant="address" />,
    'of phone numbers': <RegionSelect variant="phoneNumber" />,
  },
  MultiSelectList: {
    open: <PeopleList />,
    loading: <MultiSelectList isLoading options={[]} selectedIds={[]} onToggle={noop} />,
  },
}
