// Creates the parties of a call in the format of the service.
import type { CallParty } from '@/core/service/calls'
import type { CallPartyInfo } from '../../pbx/call-history'
import type { SeedExtension, SeedUser } from '../../seed'

/** The assistant in the initial VoIP profiles. */
export const ASSISTANT_VOIP_PROFILE = { id: 1, name: 'Night assistant' }

export function createExternalParty(number: string, name: string): CallParty {
  const formatted = number.replace(/^\+1(\d{3})(\d{3})(\d{4})$/, '($1) $2-$3')
  return { phone_number: { number, name: null }, caller_id: name || null, formatted }
}

export function createAssistantParty(): CallParty {
  return { caller_id: ASSISTANT_VOIP_PROFILE.name, voip_profile: { subject_type: 'bot' } }
}

export function createColleagueParty(people: SeedUser[], extension: SeedExtension | undefined): CallParty {
  if (!extension) return {}
  const { id, number, name, user_id } = extension
  const person = people.find(entry => entry.id === user_id)
  return {
    extension: { id, number, name },
    formatted: number,
    voip_profile: { subject_type: 'user' },
    user: person ? { id: person.id, name: `${person.first_name} ${person.last_name}` } : null,
  }
}

export function createCallParty(people: SeedUser[], { number, name, extension }: CallPartyInfo): CallParty {
  return extension ? createColleagueParty(people, extension) : createExternalParty(number, name)
}

/** Returns the names of a party, the most specific first. */
export function getCallPartyNames({
  user,
  extension,
  caller_id,
  formatted,
  phone_number,
}: CallParty): string[] {
  const names = [user?.name, extension?.name, caller_id, formatted, phone_number?.number]
  return names.filter(name => typeof name === 'string')
}
