// Each section is a separate script that is loaded when it is first opened.
import { type ComponentType, lazy, Suspense } from 'react'
import { LoadingState } from '@/ui/placeholder/loading-state'
import { SettingsSection } from './section'

interface SectionProps {
  pbxId: number
}

const SECTIONS: Record<SettingsSection, ComponentType<SectionProps>> = {
  [SettingsSection.PROFILE]: lazy(async () => ({
    default: (await import('../profile/profile-settings')).ProfileSettings,
  })),
  [SettingsSection.SNIPPETS]: lazy(async () => ({
    default: (await import('../snippets/snippets-settings')).SnippetsSettings,
  })),
  [SettingsSection.PHONE]: lazy(async () => ({
    default: (await import('../phone/phone-settings')).PhoneSettings,
  })),
  [SettingsSection.FAX]: lazy(async () => ({ default: (await import('../fax/fax-settings')).FaxSettings })),
  [SettingsSection.NOTIFICATIONS]: lazy(async () => ({
    default: (await import('../notifications/notification-settings')).NotificationSettings,
  })),
  [SettingsSection.AUDIO]: lazy(async () => ({
    default: (await import('../audio/audio-settings')).AudioSettings,
  })),
  [SettingsSection.BLOCKED_NUMBERS]: lazy(async () => ({
    default: (await import('../blocked-numbers/blocked-numbers-settings')).BlockedNumbersSettings,
  })),
  [SettingsSection.CALL_CENTER]: lazy(async () => ({
    default: (await import('../call-center/call-center-settings')).CallCenterSettings,
  })),
  [SettingsSection.INTEGRATIONS]: lazy(async () => ({
    default: (await import('../integrations/integrations-settings')).IntegrationsSettings,
  })),
  [SettingsSection.EXPERIMENTS]: lazy(async () => ({
    default: (await import('../experiments/experiment-settings')).ExperimentSettings,
  })),
  [SettingsSection.UPDATES]: lazy(async () => ({
    default: (await import('../updates/update-settings')).UpdateSettings,
  })),
  [SettingsSection.SHORTCUTS]: lazy(async () => ({
    default: (await import('../shortcuts/shortcut-keys-help')).ShortcutKeysHelp,
  })),
}

interface SectionPanelProps extends SectionProps {
  section: string
}

/** Shows the section that the URL names, even if the menu hides it. Renders nothing for an unknown name. */
export function SelectedSettingsSection({ section, pbxId }: SectionPanelProps) {
  const Section = isSection(section) ? SECTIONS[section] : undefined
  return <Suspense fallback={<LoadingState />}>{Section && <Section pbxId={pbxId} />}</Suspense>
}

function isSection(name: string): name is SettingsSection {
  return Object.values<string>(SettingsSection).includes(name)
}
