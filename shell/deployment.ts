// The hosts, addresses and keys that the shell uses.
import usual from './deployment.json'

type Deployment = typeof usual

type Settings = Record<string, unknown>
type Changes<Whole> = Whole extends readonly unknown[]
  ? Whole
  : Whole extends object
    ? { [Name in keyof Whole]?: Changes<Whole[Name]> }
    : Whole

export type DeploymentChanges = Changes<Deployment>

/**
 * Merges the default settings with those of the installed package (`own`) and those of this run (`given`, as JSON).
 * Objects are merged at every level, lists are replaced.
 */
export function composeDeployment(own: DeploymentChanges = {}, given = '{}'): Deployment {
  const settings = structuredClone(usual)
  for (const changes of [own, JSON.parse(given)]) merge(settings, changes)
  return settings
}

function merge(settings: Settings, changes: Settings): void {
  for (const [name, value] of Object.entries(changes)) {
    const current = settings[name]
    if (isGroup(current) && isGroup(value)) merge(current, value)
    else settings[name] = value
  }
}

const isGroup = (value: unknown): value is Settings =>
  typeof value === 'object' && value !== null && !Array.isArray(value)
