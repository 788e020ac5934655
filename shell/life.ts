// How this run of the app ends, and whether the app starts again afterwards.
import { app } from 'electron'
import { isDeepLink } from './addresses'

/** The stages of a run, in their order. */
const STAGES = ['running', 'endingCalls', 'closingWindows', 'stoppingServices', 'stopped'] as const
type Stage = (typeof STAGES)[number]

export const ROLLBACK_SWITCH = '--emergency-rollback'

let stage: Stage = 'running'
let restart: { link?: string } | undefined

export function enterStage(next: Stage): void {
  stage = next
}

export function hasReached(other: Stage): boolean {
  return STAGES.indexOf(stage) >= STAGES.indexOf(other)
}

/** From the moment when the user has agreed to quit. */
export function isEnding(): boolean {
  return stage !== 'running'
}

/** Makes `endRun` start the app again, with the link that was given last. */
export function planRestart(link = restart?.link): void {
  restart = link === undefined ? {} : { link }
}

export function isRestartPlanned(): boolean {
  return restart !== undefined
}

/** The last step of a run. `exit` skips the questions and services that a quit involves. */
export function endRun(end: 'quit' | 'exit' = 'quit'): void {
  if (restart) {
    const { link } = restart
    // Electron starts the app once for each call of `relaunch`.
    restart = undefined
    app.relaunch({ args: [...listLastingArguments(), ...(link === undefined ? [] : [link])] })
  }
  if (end === 'exit') app.exit(0)
  else app.quit()
}

/** A link and a rollback count once. In a run from source the first argument is the app's folder. */
function listLastingArguments(): string[] {
  return process.argv.slice(1).filter(entry => !isDeepLink(entry) && entry !== ROLLBACK_SWITCH)
}
