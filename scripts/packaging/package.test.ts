/*
 * Checks the package configuration in two ways. The first test runs the real electron-builder on a
 * tiny project and inspects the resulting program, archive, version file and installer script; it
 * needs an environment for Windows programs. The second calls the configuration function directly
 * and looks only at the values it returns. Both use a temporary project as the working directory,
 * because the configuration reads its settings from there.
 */
import { execFile } from 'node:child_process'
import {
  appendFileSync,
  cpSync,
  existsSync,
  mkdirSync,
  mkdtempSync,
  readFileSync,
  rmSync,
  writeFileSync,
} from 'node:fs'
import { tmpdir } from 'node:os'
import { dirname, join, resolve } from 'node:path'
import { promisify } from 'node:util'
import { expect, test, vi } from 'vitest'
import { compareInstalledFiles } from '../../shell/updates/compare-installed-files'
import getPackageConfiguration from './electron-builder.config'
import { canRunWindows, Windows } from './fixture/windows'

const home = resolve(import.meta.dirname, '../..')
const SCRIPT = 'node_modules/app-builder-lib/templates/nsis/installSection.nsh'

/**
 * Belongs to the desk phone module, which `asarUnpack` keeps outside the archive, so it ends up in
 * `app.asar.unpacked`.
 */
const NATIVE_MODULE = 'node_modules/yealink-sdk/build/sdk.node'

/** The bytes before the fuses in Electron's program: a marker, their version and their number. */
const FUSES = 'dL7pKGdnNz796PbbjQWNKmHXBZaB9tsX\x01\x08'

/** A shell would run the command in this name. */
const partnerName = 'Smile & $(touch seen) Phones'

test.runIf(canRunWindows)("packs a partner's edition", async ({ onTestFinished }) => {
  const windows = new Windows()
  onTestFinished(() => windows.remove())
  const project = windows.find('project')
  const write = (path: string, text: string) => {
    mkdirSync(dirname(join(project, path)), { recursive: true })
    writeFileSync(join(project, path), text)
  }
  // The packaging hooks rewrite `SCRIPT` in place and look for rcedit inside the project, so both
  // are copied and the real `node_modules` stays unchanged.
  for (const path of ['resources/win', SCRIPT, 'node_modules/rcedit']) {
    cpSync(join(home, path), join(project, path), { recursive: true })
  }
  const edition = {
    partnerName,
    appId: 'example.smile.phones',
    iconPath: { win: 'resources/win/icon.ico' },
    bucket: 'smile',
  }
  write('partner-configs/smile.json', JSON.stringify(edition))
  write('package.json', '{ "name": "vantri", "productName": "Vantri Vavov", "version": "1.2.0" }')
  write('dist/shell/main.mjs', 'start()')
  write('dist/renderer/index.html', '')
  write('node_modules/yealink-sdk/package.json', '{}')
  write(NATIVE_MODULE, 'native')
  mkdirSync(join(project, 'electron/resources'), { recursive: true })
  windows.compile('project/electron/electron.exe', 'program', { CODE: 0 })
  // All eight fuses start as `1`, so each `0` found after packing was set by the configuration.
  appendFileSync(join(project, 'electron/electron.exe'), `${FUSES}11111111`)

  const folder = join(project, 'dist/packages/win-unpacked')
  // Latin-1 turns every byte into one character, so binary files can be searched as text without
  // loss.
  const read = (path: string) => readFileSync(join(folder, path), 'latin1')

  // The configuration comes from the real repository, but `cwd` below makes it read the settings
  // of the temporary project.
  const config = join(import.meta.dirname, 'electron-builder.config.ts')
  const options = ['--win', '--dir', '--publish=never', `--config=${config}`]
  const electron = ['-c.electronDist=electron', '-c.electronVersion=45.0.0']
  await promisify(execFile)(join(home, 'node_modules/.bin/electron-builder'), [...options, ...electron], {
    cwd: project,
    env: { ...windows.environment, PARTNER_ID: 'smile', BUILD_ENV: 'beta' },
  })
  expect(read(`${partnerName}.exe`)).toContain('>true</longPathAware>')
  // The first, third and fourth fuse are off: they let the program run as Node, read NODE_OPTIONS and be debugged.
  expect(read(`${partnerName}.exe`)).toContain(`${FUSES}01001111`)
  const manifestFields = {
    productName: partnerName,
    main: 'shell/main.mjs',
    buildEnv: 'beta',
    partnerId: 'smile',
  }
  // An asar archive stores files uncompressed, so the fields of `package.json` can be found in it
  // as plain text.
  for (const [name, value] of Object.entries({
    ...manifestFields,
    partnerBucket: 'smile',
    appId: edition.appId,
  }))
    expect(read('resources/app.asar')).toContain(`"${name}": "${value}"`)
  const versionFile = join(project, 'dist/packages/version/beta.json')
  expect(JSON.parse(readFileSync(versionFile, 'utf8'))).toEqual({ version: '1.2.0' })
  // The app makes this check at each start.
  const resources = join(folder, 'resources')
  // The two files are those written above for the desk phone module.
  expect(await compareInstalledFiles(resources)).toEqual({ status: 'complete', fileCount: 2 })
  rmSync(join(resources, 'app.asar.unpacked', NATIVE_MODULE))
  expect(await compareInstalledFiles(resources)).toMatchObject({
    status: 'incomplete',
    missing: [NATIVE_MODULE],
  })
  expect(readFileSync(join(project, SCRIPT), 'utf8')).toContain('SetDetailsPrint both')
  // The file would exist if a shell had run the `touch seen` in the partner's name.
  expect(existsSync(join(project, 'seen'))).toBe(false)
})

test('reads the address and the publisher of updates from the settings of the package', ({
  onTestFinished,
}) => {
  const project = mkdtempSync(join(tmpdir(), 'package-'))
  onTestFinished(() => rmSync(project, { recursive: true }))
  // No bucket is given, so the one expected below shows that defaults fill single gaps within
  // `updates`.
  const deployment = { updates: { endpoint: 'https://own.example', publisher: 'Own Phones' } }
  writeFileSync(join(project, 'package.json'), JSON.stringify({ deployment }))
  // The configuration asks for the working directory when it is called, not on import, so this
  // takes effect in time.
  vi.spyOn(process, 'cwd').mockReturnValue(project)
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  expect(getPackageConfiguration().publish).toMatchObject({
    endpoint: 'https://own.example',
    publisherName: ['Own Phones'],
    bucket: 'vantri-desktop-app',
  })
  expect(warn).toHaveBeenCalledWith(expect.stringContaining('node_modules/yealink-sdk is missing'))
  vi.restoreAllMocks()
})
