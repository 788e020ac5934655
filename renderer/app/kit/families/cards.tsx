/*
 * Lays out cards for settings and details in the states a reader may want to compare. Static cards
 * are plain elements whose clicks go to noop, while the two toggle cards need a small wrapper
 * component, because they are controlled and somebody has to hold the checked value. Each mounted
 * wrapper has its own state, so switching one card leaves its neighbors alone.
 */
import { Bell, Keyboard } from 'lucide-react'
import { type ComponentProps, useState } from 'react'
import { noop } from '@/core/page/noop'
import { IconButton } from '@/ui/button/icon-button'
import { DetailRow, DetailRows } from '@/ui/card/detail-rows'
import { DetailSection } from '@/ui/card/detail-section'
import { SettingsCard } from '@/ui/card/settings-card'
import { SettingsCardStack, SettingsPanel } from '@/ui/card/settings-layout'
import { SettingsToggleCard } from '@/ui/card/settings-toggle-card'
import { SettingsToggleHeaderCard } from '@/ui/card/settings-toggle-header-card'
import type { SamplesByComponent } from '../samples'

/**
 * Takes any part of the card's props, so one wrapper serves the plain, the disabled and the alert
 * sample.
 */
function RingToggle(card: Partial<ComponentProps<typeof SettingsToggleCard>>) {
  // Starts switched on, and each click stores the opposite of the value from the current render.
  const [isChecked, setIsChecked] = useState(true)
  return (
    <SettingsToggleCard
      label="Ring"
      subLabel="For calls to your line"
      icon={Bell}
      onClick={() => setIsChecked(!isChecked)}
      {...{ isChecked, ...card }}
    />
  )
}

/**
 * The same controlled pattern with fixed props. Both the on and the off content are handed over at
 * once, and isChecked tells the card which applies.
 */
function HotkeyToggle() {
  const [isChecked, setIsChecked] = useState(true)
  return (
    <SettingsToggleHeaderCard
      label="Hotkey"
      icon={Keyboard}
      isChecked={isChecked}
      onClick={() => setIsChecked(!isChecked)}
      toggleOnContent="Ctrl + Shift + D"
      toggleOffContent="No key calls."
    />
  )
}

/**
 * The two detail rows hold 0 and null on purpose of contrast: 0 is falsy yet a real value, and
 * null is no value, so a change to a truthiness test in the row would show up here. Panels get a
 * fixed width of 24rem because nothing else around them in the sample limits it.
 */
export const samples: SamplesByComponent = {
  DetailSection: {
    'with buttons in hand': (
      <DetailSection
        title="From"
        actions={<IconButton size="sm" actionIcon={Bell} tooltipText="Remind me" onClick={noop} />}
      >
        Jane Roe
      </DetailSection>
    ),
    'with rows of values': (
      <DetailSection title="Anna Bell">
        <DetailRows>
          <DetailRow label="PIN">{0}</DetailRow>
          <DetailRow label="Fax number">{null}</DetailRow>
        </DetailRows>
      </DetailSection>
    ),
    'of another tone': (
      <DetailSection title="Notes" tone="warning">
        She wants to move her appointment.
      </DetailSection>
    ),
  },
  SettingsCard: {
    'in a panel': (
      <SettingsPanel style={{ width: '24rem' }}>
        <SettingsCardStack>
          <SettingsCard label="Language" subLabel="English" onClick={noop} />
          <SettingsCard label="Shortcuts" icon={Keyboard} onClick={noop} disabled />
          <SettingsCard label="Version" controlContent={<span>4.2.0</span>} />
        </SettingsCardStack>
      </SettingsPanel>
    ),
  },
  SettingsToggleCard: {
    'in a panel': (
      <SettingsPanel style={{ width: '24rem' }}>
        <SettingsCardStack>
          <RingToggle />
          <RingToggle disabled />
          <RingToggle
            alertMessage="The switch did not reach the phone."
            retryLabel="Try again"
            onAlertRetry={noop}
          />
        </SettingsCardStack>
      </SettingsPanel>
    ),
  },
  SettingsToggleHeaderCard: {
    'over its content': (
      <div style={{ width: '24rem' }}>
        <HotkeyToggle />
      </div>
    ),
  },
}
