// Fills the template of a link that opens the caller's record in other software. The practice configures the
// template, with placeholders for the details of the call.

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

/** Returns whether a placeholder of the template has a value, so that the link leads to a person. */
export function hasPersonLinkValues(template: string | undefined, values: PersonLinkValues): boolean {
  return Object.values(PersonLinkTokens).some(
    token => template?.includes(token) && findValue(token, values) !== '',
  )
}

/** A phone number keeps its plus in a path. In a query it is encoded, since a plus means a space there. */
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
