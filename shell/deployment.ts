// The hosts, addresses and keys that the shell itself needs.
import usual from './deployment.json'

export type Deployment = typeof usual

/** An installed app takes its settings from its package, any other run may be given some. */
export function composeDeployment(own: Partial<Deployment> = {}, given = '{}'): Deployment {
  return { ...usual, ...own, ...JSON.parse(given) }
}
