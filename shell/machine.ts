/** The computer on which the app runs. All other code reads it from here, so tests can replace it. */
export const machine = {
  platform: process.platform,
  arch: process.arch,
  version: process.getSystemVersion(),
}

export type Machine = typeof machine
