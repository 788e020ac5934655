/** Analytics events for contacts, in the namespace `contacts`. */
export const ContactsAnalyticsEvent = {
  ContactSelected: 'slctd',
  ContactSearchInputPhoneNumberClicked: 'srch_inpt_phone_num_clkd',
  ContactSearchInputExtensionClicked: 'srch_inpt_ext_clkd',
  ContactQuickActionClicked_Call: 'qck_act_clkd_call',
  ContactQuickActionClicked_Message: 'qck_act_clkd_msg',
  ContactQuickActionClicked_Fax: 'qck_act_clkd_fax',
  ContactQuickActionClicked_Link: 'qck_act_clkd_link',
  ContactDetailActionClicked_Call: 'dtl_act_clkd_call',
  ContactDetailActionClicked_Message: 'dtl_act_clkd_msg',
  ContactDetailActionClicked_Fax: 'dtl_act_clkd_fax',
  ContactDetailActionClicked_Copy: 'dtl_act_clkd_cpy',
} as const
/**
 * The union of the short values above, not of their keys: `ContactSelected` contributes 'slctd',
 * which `AnalyticsTracker` sends as `contacts_slctd`. Changing a value therefore changes the sent
 * name, and breaks the compilation of callers that pass the literal.
 */
export type ContactsAnalyticsEvent = (typeof ContactsAnalyticsEvent)[keyof typeof ContactsAnalyticsEvent]
