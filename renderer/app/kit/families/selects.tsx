import { ChevronDown } from 'lucide-react'
import { useState } from 'react'
import { noop } from '@/core/page/noop'
import { VantriButton } from '@/ui/button/vantri-button'
import { ModalDialog } from '@/ui/dialog/modal-dialog'
import { Dropdown } from '@/ui/select/dropdown'
import { MultiSelectList } from '@/ui/select/multi-select-list'
import { SearchableCombobox } from '@/ui/select/searchable-combobox'
import { SearchableDropdownButton } from '@/ui/select/searchable-dropdown-button'
import { StateProvinceCombobox } from '@/ui/select/state-province-combobox'
import type { Samples } from '../samples'

const people = ['Anna Bell', 'José García', 'Kim Min-jun', 'Sita Rai', 'Zoë Müller']
const few = people.map(name => ({ value: name, content: name }))
const many = Array.from({ length: 500 }, (_, index) => ({
  value: index + 1,
  content: `${people[index % people.length]} ${index + 1}`,
}))
const options = many.map(({ value, content }) => ({ id: String(value), label: content }))

function Numbers() {
  const [term, setTerm] = useState('')
  const [loaded, setLoaded] = useState(25)
  const found = many.filter(({ content }) => content.toLowerCase().includes(term.toLowerCase()))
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

function Person({ noneOptionLabel }: { noneOptionLabel?: string }) {
  const [value, setValue] = useState('3')
  return <SearchableCombobox width="16rem" onChange={setValue} {...{ options, value, noneOptionLabel }} />
}

function People() {
  const [selectedIds, setSelectedIds] = useState(['2'])
  const toggle = (id: string) =>
    setSelectedIds(ids => (ids.includes(id) ? ids.filter(other => other !== id) : [...ids, id]))
  return (
    <div style={{ width: '18rem' }}>
      <MultiSelectList onToggle={toggle} {...{ options, selectedIds }} />
    </div>
  )
}

function Region({ variant }: { variant: 'phoneNumber' | 'address' }) {
  const [value, setValue] = useState('')
  return (
    <div style={{ width: '16rem' }}>
      <StateProvinceCombobox onValueChange={setValue} {...{ variant, value }} />
    </div>
  )
}

function Extension() {
  const [open, setOpen] = useState(false)
  return (
    <>
      <VantriButton onClick={() => setOpen(true)}>Add Extension Presence</VantriButton>
      <ModalDialog open={open} onClose={() => setOpen(false)} title="Add Extension Presence">
        <Dropdown placeholder="Extension" items={many} />
        <People />
      </ModalDialog>
    </>
  )
}

export const samples: Samples = {
  Dropdown: {
    'of a few': (
      <div style={{ width: '14rem' }}>
        <Dropdown placeholder="Select User" items={few} />
      </div>
    ),
    'of 500': (
      <div style={{ width: '14rem' }}>
        <Dropdown placeholder="Any person" items={many} />
      </div>
    ),
  },
  'Selects in a dialog': { 'close before it': <Extension /> },
  SearchableDropdownButton: { 'searched elsewhere': <Numbers /> },
  SearchableCombobox: { 'of 500': <Person />, 'with none': <Person noneOptionLabel="Nobody" /> },
  StateProvinceCombobox: {
    'of addresses': <Region variant="address" />,
    'of phone numbers': <Region variant="phoneNumber" />,
  },
  MultiSelectList: {
    open: <People />,
    loading: <MultiSelectList isLoading options={[]} selectedIds={[]} onToggle={noop} />,
  },
}
