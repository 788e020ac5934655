import { app } from 'electron'
import { machine } from '../machine'
import { updateBucketName } from './bucket'

/**
 * With `NODE_ENV=development`, updates can be tested in a run from source. The update library then reads its settings
 * from a file next to the scripts, and installs updates only on request.
 */
export const isUpdaterDevelopmentMode = process.env.NODE_ENV === 'development'

/** The reason why this app can't be updated, if there is one. */
export const updatesUnavailableReason = !updateBucketName
  ? 'This edition has no bucket for its releases'
  : !app.isPackaged && !isUpdaterDevelopmentMode
    ? 'A run from source has no updates'
    : machine.platform !== 'win32' && machine.platform !== 'darwin'
      ? 'This system has no updates'
      : undefined
