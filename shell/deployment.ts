// The hosts, addresses and keys that the shell uses.
import defaults from './deployment.json'

export type Deployment = typeof defaults

type Settings = Record<string, unknown>
type Changes<Whole> = Whole extends readonly unknown[]
  ? Whole
  : Whole extends object
    ? { [Name in keyof Whole]?: Changes<Whole[Name]> }
    : Whole

export type DeploymentChanges = Changes<Deployment>

/**
 * Merges the default settings with those of the installed package (`packageSettings`) and those of this run
 * (`environment`, as JSON). Objects are merged at every level, lists are replaced.
 */
export function composeDeployment(packageSettings: DeploymentChanges = {}, environment = '{}'): Deployment {
  const settings = structuredClone(defaults)
  for (const changes of [packageSettings, JSON.parse(environment)]) merge(settings, changes)
  return settings
}

function merge(settings: Settings, changes: Settings): void {
  for (const [name, value] of Object.entries(changes)) {
    const current = settings[name]
    if (isObject(current) && isObject(value)) merge(current, value)
    else settings[name] = value
  }
}

const isObject = (value: unknown): value is Settings =>
  typeof value === 'object' && value !== null && !Array.isArray(value)
