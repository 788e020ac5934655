/*
 * Compiles the Windows installer from its hook scripts, runs it in disposable Windows environments
 * and judges it by the registry entries and files it leaves. Each test gets its own environment
 * from `start`, so tests that run at the same time share no registry. Within a test the steps
 * build on one another: an installation or uninstallation finds what the previous one left. The
 * suite is skipped where Windows programs can't run.
 */
import { cpSync, existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { join, resolve } from 'node:path'
import { afterAll, describe, expect, test, vi } from 'vitest'
import { canRunWindows, Windows } from './fixture/windows'
import { writeInstallerScript } from './partner-edition'

const scripts = resolve(import.meta.dirname, '../../resources/win')
const CLASSES = 'Software\\Classes'
const RUNTIMES = 'Software\\Microsoft\\VisualStudio\\14.0\\VC\\Runtimes'
/** Where the packager looks for an installed version: in the 32-bit view of the registry. */
const PROGRAMS = 'Software\\Wow6432Node\\Programs'
const HAS_RUNTIME = { [`${RUNTIMES}\\x64`]: '"Installed"=dword:00000001' }

const computers: Windows[] = []
// Environments are removed here and not at the end of a test, so those of failed tests go too.
afterAll(() => Promise.all(computers.map(computer => computer.remove())))

/** Creates a Windows environment with the installer of the standard edition in the folder `setup`. */
function start(registry: Record<string, string> = HAS_RUNTIME) {
  const windows = new Windows(registry)
  computers.push(windows)
  windows.compile('setup\\installer.exe', 'installer', {
    NAME: 'Vantri',
    HOOKS: join(scripts, 'installer.nsh'),
  })
  // With `_?=` an NSIS uninstaller works in place instead of starting a copy of itself and ending
  // early, so the awaited run covers the whole removal. It has to be the last option, and its path
  // stays unquoted even with spaces.
  const uninstall = (name: string, options = '') =>
    windows.run(`Program Files\\${name}\\uninstall.exe`, `/S ${options} _?=C:\\Program Files\\${name}`)
  // `@` is the default value of the key. The result is undefined once the key is gone.
  const findCaller = async () => (await windows.readRegistry(`${CLASSES}\\tel\\shell\\open\\command`))?.['@']
  return { windows, uninstall, findCaller }
}

describe.runIf(canRunWindows).concurrent('the installer', () => {
  test('registers the app for call links, keeps them on an update, and removes them on uninstall', async () => {
    const { windows, uninstall, findCaller } = start()
    await windows.run('setup\\installer.exe')
    // With `--updated` the uninstaller must leave the registration alone, so the checks below hold
    // after it has run.
    await uninstall('Vantri', '--updated')
    expect(await findCaller()).toBe('"C:\\Program Files\\Vantri\\Vantri.exe" "%1"')
    expect(await windows.readRegistry(`${CLASSES}\\vantri`)).toEqual({
      '@': 'URL:Vantri Protocol',
      'URL Protocol': '',
    })
    expect(await windows.readRegistry(`${CLASSES}\\DovozeZoraz.Tel`)).toEqual({
      '@': 'Vantri Vavov Tel Handler',
    })
    const capabilities = 'Software\\Clients\\DovozeZoraz\\Capabilities'
    expect(await windows.readRegistry('Software\\RegisteredApplications')).toEqual({
      DovozeZoraz: capabilities,
    })
    expect(await windows.readRegistry(capabilities)).toEqual({ ApplicationName: 'Vantri Vavov' })
    const links = { tel: 'DovozeZoraz.Tel', vantri: 'DovozeZoraz.Vantri' }
    expect(await windows.readRegistry(`${capabilities}\\URLAssociations`)).toEqual(links)
    // The runtime was already installed, so none was downloaded.
    expect(await windows.readRegistry('Software\\Seen')).toBeUndefined()

    await uninstall('Vantri')
    const removedKeys = ['tel', 'vantri', 'DovozeZoraz.Tel', 'DovozeZoraz.Vantri'].map(
      name => `${CLASSES}\\${name}`,
    )
    for (const key of [...removedKeys, 'Software\\Clients\\DovozeZoraz', PROGRAMS])
      expect(await windows.readRegistry(key), key).toBeUndefined()
    // Other programs register under this key too, so the app's value goes but the key stays.
    expect(await windows.readRegistry('Software\\RegisteredApplications')).toEqual({})
  })

  test("keeps the call links of a partner's edition that has taken them over, whatever its name", async () => {
    const { windows, uninstall, findCaller } = start()
    const project = windows.find('project')
    // The name is full of characters with a meaning in NSIS scripts. `writeInstallerScript` has to
    // escape them: `$INSTDIR` becomes `$$INSTDIR`, and `é` becomes `${U+E9}`.
    const partnerName = `Smile & "Co" $INSTDIR \${NAME} $\\n ’é; #`
    const edition = { partnerName, appId: 'example.smile.phones', iconPath: { win: 'none.ico' } }
    cpSync(scripts, join(project, 'resources/win'), { recursive: true })
    mkdirSync(join(project, 'partner-configs'))
    writeFileSync(join(project, 'partner-configs/smile.json'), JSON.stringify(edition))
    vi.spyOn(console, 'log').mockReturnValue()
    const warn = vi.spyOn(console, 'warn').mockReturnValue()
    writeInstallerScript(project, 'smile')
    // A missing icon costs one warning, and the script is still generated.
    expect(warn.mock.calls).toEqual([[`Partner icon file not found: ${join(project, 'none.ico')}`]])
    const HOOKS = join(project, 'resources/win/installer-generated.nsh')
    windows.compile('setup\\partner.exe', 'installer', { NAME: 'Smile', HOOKS })

    // The order matters: the partner's edition comes second and takes `tel` over, so uninstalling
    // the first app must not remove a handler that is no longer its own.
    await windows.run('setup\\installer.exe')
    await windows.run('setup\\partner.exe')
    await uninstall('Vantri')
    expect(await findCaller()).toBe('"C:\\Program Files\\Smile\\Smile.exe" "%1"')
    // The key is the `appId` without its dots, and the default value shows that the name came
    // through the escaping unchanged.
    expect(await windows.readRegistry('Software\\Clients\\examplesmilephones')).toEqual({ '@': partnerName })
    expect(await windows.readRegistry('Software\\Clients\\DovozeZoraz')).toBeUndefined()
    await uninstall('Smile')
    expect(await findCaller()).toBeUndefined()
  })

  test('stores how far an update came, for the next start of the app', async () => {
    const { windows } = start()
    const file = windows.find('setup\\install-status.txt')
    await windows.run('setup\\installer.exe')
    expect(existsSync(file)).toBe(false)
    // This run leaves the file at `started`, and the next one must replace that with `installed`.
    await windows.run('setup\\installer.exe', '--updated /S --stop')
    expect(readFileSync(file, 'utf8')).toBe('started')
    await windows.run('setup\\installer.exe', '--updated /S --force-run')
    expect(readFileSync(file, 'utf8')).toBe('installed')
  })

  test('downloads the runtime that the app needs, and runs it only if its maker has signed it', async () => {
    // Only the x86 runtime is registered, which must not count as the x64 one.
    const { windows } = start({ [`${RUNTIMES}\\x86`]: '"Installed"=dword:00000001' })
    // 3010 is the Windows exit code for a success that needs a restart, hence `reboot` in the last
    // check.
    windows.compile('setup\\runtime.exe', 'program', { CODE: 3010 })
    const shell = 'windows\\system32\\WindowsPowerShell\\v1.0\\powershell.exe'
    const install = async (isGenuine: boolean) => {
      // Replaces PowerShell with a program that only returns a code. A plain 0 must count as a
      // rejection, so a check that merely ends without an error approves nothing.
      windows.compile(shell, 'program', { CODE: isGenuine ? 64 : 0 })
      expect(await windows.run('setup\\installer.exe')).toBe(0)
      return (await windows.readRegistry('Software\\Seen')) ?? {}
    }
    // The rejection is tried first, since nothing here clears the registry between the runs and
    // traces of an accepted runtime could remain.
    const rejected = await install(false)
    expect(rejected.address).toMatch(/^https:.*x64\.exe$/)
    expect(rejected['powershell.exe']).toContain('Get-AuthenticodeSignature')
    expect(rejected).not.toHaveProperty('vc_redist_installer.exe')
    expect(await windows.readRegistry(PROGRAMS)).toEqual({ installed: 'yes' })

    expect((await install(true))['vc_redist_installer.exe']).toMatch(/ \/install \/quiet \/norestart$/)
    expect(await windows.readRegistry(PROGRAMS)).toEqual({ installed: 'yes', reboot: 'yes' })
  })
})
