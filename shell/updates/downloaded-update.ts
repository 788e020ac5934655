// Stores which update was downloaded, so that the next start can install it. Only used on Windows, because macOS
// installs it when the app quits.
import { readFileSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { app } from 'electron'
import { logToMainPage } from '../log'

interface DownloadedUpdate {
  version: string
  /** Whether its installation was tried. A start doesn't repeat that by itself. */
  wasTried: boolean
}

const getFilePath = () => join(app.getPath('userData'), 'downloaded-update.json')

export function loadDownloadedUpdate(): DownloadedUpdate | undefined {
  try {
    const { version, wasTried } = Object(JSON.parse(readFileSync(getFilePath(), 'utf8')))
    return typeof version === 'string' ? { version, wasTried: wasTried === true } : undefined
  } catch {
    // The file doesn't exist, or it is invalid.
    return undefined
  }
}

export function storeDownloadedUpdate(update: DownloadedUpdate): void {
  try {
    writeFileSync(getFilePath(), JSON.stringify(update))
  } catch (error) {
    logToMainPage(`Failed to store the downloaded update: ${error}`)
  }
}

export function clearStoredDownloadedUpdate(): void {
  rmSync(getFilePath(), { force: true })
}
