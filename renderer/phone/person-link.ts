// The address at which other software shows the person on the phone. The practice writes it with marks for what
// only the call tells.

export const PersonLinkTokens = {
  contactId: '@@contactId',
  callerNumber: '@@callerNumber',
  patientDisplayId: '@@patientDisplayId',
} as const

type PersonLinkValues = Partial<Record<keyof typeof PersonLinkTokens, string | undefined>>

export function fillPersonLinkTemplate(
  template: string | undefined,
  values: PersonLinkValues,
): string | undefined {
  if (!template) return undefined
  const queryStart = template.search(/[?#]/)
  return template.replace(/@@(?:contactId|callerNumber|patientDisplayId)/g, (token, position: number) =>
    encodePersonLinkValue(findValue(token, values), queryStart >= 0 && position > queryStart),
  )
}

/** Whether the link would lead to somebody. */
export function hasPersonLinkValues(template: string | undefined, values: PersonLinkValues): boolean {
  return Object.values(PersonLinkTokens).some(
    token => template?.includes(token) && findValue(token, values) !== '',
  )
}

/** In a path the plus of a phone number stays; in a query it would be read as a blank. */
function encodePersonLinkValue(value: string, isInQuery: boolean): string {
  const encoded = encodeURIComponent(value)
  return isInQuery ? encoded : encoded.replaceAll('%2B', '+')
}

function findValue(token: string, { contactId, callerNumber, patientDisplayId }: PersonLinkValues): string {
  switch (token) {
    case PersonLinkTokens.contactId:
      return contactId ?? ''
    case PersonLinkTokens.callerNumber:
      return callerNumber ?? ''
    default:
      return patientDisplayId ?? ''
  }
}
