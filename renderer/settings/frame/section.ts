/** The sections of the settings, with their names in the URL. */
export const SettingsSection = {
  PROFILE: 'profile',
  SNIPPETS: 'snippets',
  FAX: 'fax',
  PHONE: 'phone',
  NOTIFICATIONS: 'notifications',
  AUDIO: 'audio',
  BLOCKED_NUMBERS: 'blocked_numbers',
  CALL_CENTER: 'call_center',
  EXPERIMENTS: 'experiments',
  SHORTCUTS: 'shortcuts',
  UPDATES: 'updates',
  INTEGRATIONS: 'integrations',
} as const
export type SettingsSection = (typeof SettingsSection)[keyof typeof SettingsSection]
