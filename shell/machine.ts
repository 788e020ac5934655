/** The computer that this runs on. Nothing else asks, so that a test can put another one here. */
export const machine = {
  platform: process.platform,
  arch: process.arch,
  version: process.getSystemVersion(),
}

export type Machine = typeof machine
