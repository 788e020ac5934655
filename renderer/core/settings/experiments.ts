// What is still being tried out, as the user has switched it on in this browser. The desktop shell reads the same
// entry.
import { StorageKey } from '@/core/storage/storage-keys'
import { storedAtom } from '@/core/storage/stored-atom'
import { asFlag, asObject, asText, type Shape } from '@/core/storage/stored-shapes'

export interface Experiments {
  integrationsEnabled: boolean
  globalPhoneCapture: {
    enabled: boolean
    /** Modifiers and a key, joined with "+", once some were saved. */
    keyCombo?: string
  }
}

const NO_EXPERIMENTS: Experiments = { integrationsEnabled: false, globalPhoneCapture: { enabled: false } }

const asCapture = asObject<Partial<Experiments['globalPhoneCapture']>>(
  {},
  { enabled: asFlag, keyCombo: asText },
)
const asExperiments = asObject<Partial<Experiments>>({}, { integrationsEnabled: asFlag })

const completeExperiments: Shape<Experiments> = stored => {
  const known = asExperiments(stored)
  return (
    known && {
      ...NO_EXPERIMENTS,
      ...known,
      globalPhoneCapture: { ...NO_EXPERIMENTS.globalPhoneCapture, ...asCapture(known.globalPhoneCapture) },
    }
  )
}

export const experimentsAtom = storedAtom(StorageKey.Experiments, NO_EXPERIMENTS, completeExperiments)
