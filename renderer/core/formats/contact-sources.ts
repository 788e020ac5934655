/** The origin of a contact, as the service names it. */
export const ContactSourceKind = {
  Curve: 'curve_hero',
  Tiblen: 'tiblen',
  Morvane: 'morvane',
  MorvaneElvio: 'morvane_elvio',
  MorvaneG7: 'morvane_g7',
  MorvaneEnterprise: 'morvane_enterprise',
  Eaglesoft: 'eaglesoft',
  Extensions: 'extensions',
  OpenDental: 'open_dental',
  Pbxes: 'pbxes',
  Unknown: 'unknown',
} as const
export type ContactSourceKind = (typeof ContactSourceKind)[keyof typeof ContactSourceKind]
