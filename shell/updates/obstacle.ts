import { app } from 'electron'
import { machine } from '../machine'
import { bucket } from './bucket'

/** Then the update library takes its settings from beside the scripts, and installs nothing unasked. */
export const isDevelopment = process.env.NODE_ENV === 'development'

/** Why this app can't be updated at all. */
export const obstacle = !bucket
  ? 'This edition has no bucket for its releases'
  : !app.isPackaged && !isDevelopment
    ? 'A run from source has no updates'
    : machine.platform !== 'win32' && machine.platform !== 'darwin'
      ? 'This system has no updates'
      : undefined
