// Tracks how far the app has shut down, and whether it restarts afterwards.
import { app } from 'electron'
import { isAppOrPhoneLink } from './addresses'

/** The stages of a run, in chronological order. */
const STAGES = ['running', 'endingCalls', 'closingWindows', 'stoppingServices', 'stopped'] as const
type Stage = (typeof STAGES)[number]

/** The command line switch that makes the app return to the production channel. */
export const CHANNEL_ROLLBACK_SWITCH = '--emergency-rollback'

let stage: Stage = 'running'
let restart: { link?: string } | undefined

export function enterShutdownStage(next: Stage): void {
  stage = next
}

export function hasReachedShutdownStage(targetStage: Stage): boolean {
  return STAGES.indexOf(stage) >= STAGES.indexOf(targetStage)
}

/** Returns whether the app is quitting. This is the case as soon as the user has confirmed it. */
export function isQuitting(): boolean {
  return stage !== 'running'
}

/** Makes `quitOrRestart` restart the app. The restarted app opens the latest link. */
export function scheduleRestartAfterQuit(link = restart?.link): void {
  restart = link === undefined ? {} : { link }
}

export function isRestartScheduled(): boolean {
  return restart !== undefined
}

/**
 * Quits the app, and restarts it if a restart is scheduled. This is the last step of a run. `exit` skips the
 * confirmations and event handlers of `quit`.
 */
export function quitOrRestart(method: 'quit' | 'exit' = 'quit'): void {
  if (restart) {
    const { link } = restart
    // Electron starts one instance for each call of `relaunch`.
    restart = undefined
    app.relaunch({ args: [...getRepeatableArguments(), ...(link === undefined ? [] : [link])] })
  }
  if (method === 'exit') app.exit(0)
  else app.quit()
}

/**
 * Returns the arguments for a restart. A link and a rollback must not be repeated. In a run from source, the first
 * argument is the folder of the app.
 */
function getRepeatableArguments(): string[] {
  return process.argv
    .slice(1)
    .filter(argument => !isAppOrPhoneLink(argument) && argument !== CHANNEL_ROLLBACK_SWITCH)
}
