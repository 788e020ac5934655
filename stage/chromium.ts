// How Playwright starts the machine's own Chromium: nothing is downloaded, nothing is asked of the internet.
import { findChromium, findHeadlessShell } from '../desktop-stand-in/chromium/executable'

// Of several lists Chromium heeds the last: these are Playwright's own that matter here, and before them
// what takes half of the time to come up.
const UNUSED_FEATURES = [
  'WebUIOmniboxPopup',
  'WebUIOmniboxAimPopup',
  'AimEnabled',
  'AvoidUnnecessaryBeforeUnloadCheckSync',
  'DestroyProfileOnBrowserClose',
  'HttpsFirstBalancedModeAutoEnable',
  'HttpsUpgrades',
  'MediaRouter',
  'NetworkTimeServiceQuerying',
  'OptimizationHints',
  'PaintHolding',
  'PreconnectToSearch',
  'Translate',
  // The local PBX finds a page by its address on this machine.
  'WebRtcHideLocalIpsWithMdns',
]

interface LaunchOptions {
  executablePath: string
  args: string[]
}

/** What `chromium.launch` takes; `args` are added to the usual ones. */
export function chromiumOptions(args: string[] = []): LaunchOptions {
  const executablePath = findChromium()
  if (!executablePath)
    throw new Error('No Chromium on this machine: install one or name it in CHROMIUM_PATH.')
  return {
    executablePath,
    args: [
      `--disable-features=${UNUSED_FEATURES.join(',')}`,
      '--disable-background-networking',
      '--disable-component-update',
      '--disable-sync',
      '--disable-quic',
      ...args,
    ],
  }
}

/** Launch options of Chromium's headless build, which starts faster; of the whole browser where that isn't installed. */
export function headlessShellOptions(args?: string[]): LaunchOptions {
  const options = chromiumOptions(args)
  return { ...options, executablePath: findHeadlessShell() ?? options.executablePath }
}
