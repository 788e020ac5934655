import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useUserSession } from '@/core/session/use-user-session'
import {
  createTrackedLinesAndLotsActions,
  getTrackedLinesAndLots,
} from '@/core/settings/tracked-lines-and-lots'
import { setModalState, useModalState } from '@/ui/dialog/modal-state'
import { Field } from '@/ui/fields/field'
import { VantriInput } from '@/ui/fields/vantri-input'
import { Dropdown } from '@/ui/select/dropdown'
import { AddEntryDialogLayout, AddEntryFormLayout } from './add-entry-dialog-layout'

/** The parking lots of a PBX, where calls wait until a colleague picks them up. */
const PARKING_LOT_SLOTS = [
  { id: 1, label: 'newParkingLotModal.parking1Label', targetNumber: '5901' },
  { id: 2, label: 'newParkingLotModal.parking2Label', targetNumber: '5902' },
  { id: 3, label: 'newParkingLotModal.parking3Label', targetNumber: '5903' },
  { id: 4, label: 'newParkingLotModal.parking4Label', targetNumber: '5904' },
  { id: 5, label: 'newParkingLotModal.parking5Label', targetNumber: '5905' },
  { id: 6, label: 'newParkingLotModal.parking6Label', targetNumber: '5906' },
  { id: 7, label: 'newParkingLotModal.parking7Label', targetNumber: '5907' },
  { id: 8, label: 'newParkingLotModal.parking8Label', targetNumber: '5908' },
  { id: 9, label: 'newParkingLotModal.parking9Label', targetNumber: '5909' },
  { id: 10, label: 'newParkingLotModal.parking10Label', targetNumber: '5910' },
] as const

/** Adds a parking lot to those that the user watches on this PBX. */
export function NewParkingLotModal() {
  const { t } = useTranslation()
  const { open } = useModalState('parkingModal')
  const close = () => setModalState('parkingModal', { open: false })
  return (
    <AddEntryDialogLayout
      open={open}
      onClose={close}
      title={t('newParkingLotModal.header')}
      cancelLabel={t('newParkingLotModal.cancelButton')}
      saveLabel={t('newParkingLotModal.saveButton')}
    >
      {formId => <ParkingLotForm id={formId} onDone={close} />}
    </AddEntryDialogLayout>
  )
}

function ParkingLotForm({ id, onDone }: { id: string; onDone: () => void }) {
  const { t } = useTranslation()
  const pbxId = useUserSession(session => session.pbxId)
  const [slots] = useState(() => findUntrackedSlots(pbxId))
  const [slot, setSlot] = useState(slots[0])
  const [label, setLabel] = useState('')
  const defaultLabel = slot ? t(slot.label) : ''
  const save = () => {
    if (slot) {
      createTrackedLinesAndLotsActions(pbxId).addParkingLot({
        id: slot.id,
        label: label.trim() || defaultLabel,
        defaultLabel,
        targetNumber: slot.targetNumber,
      })
    }
    onDone()
  }
  return (
    <AddEntryFormLayout id={id} onSave={save}>
      <Field.Root>
        <Field.Label>{t('newParkingLotModal.parkingSpot')}</Field.Label>
        <Dropdown
          items={slots.map(value => ({ value, content: t(value.label) }))}
          selectedValue={slot}
          onSelect={setSlot}
        />
      </Field.Root>
      <Field.Root>
        <Field.Label>{t('newParkingLotModal.label')}</Field.Label>
        <VantriInput
          placeholder={defaultLabel}
          value={label}
          onChange={event => setLabel(event.currentTarget.value)}
        />
      </Field.Root>
    </AddEntryFormLayout>
  )
}

function findUntrackedSlots(pbxId: number | undefined) {
  const trackedIds = getTrackedLinesAndLots(pbxId).parkingLots.map(lot => lot.id)
  return PARKING_LOT_SLOTS.filter(slot => !trackedIds.includes(slot.id))
}
