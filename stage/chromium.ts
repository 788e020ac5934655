// How Playwright starts the installed Chromium. Nothing is downloaded or requested from the internet.
import { findChromium, findHeadlessShell } from '../desktop-stand-in/chromium/executable'

// Chromium only uses the last list of disabled features. So this one starts with those that take half of the start-up
// time, and then repeats the ones of Playwright's own list that matter here.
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

/** Returns options for `chromium.launch`. `args` are added to the usual ones. */
export function getChromiumLaunchOptions(args: string[] = []): LaunchOptions {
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

/** Returns launch options for Chromium's headless build, which starts faster, or for the whole browser without it. */
export function getHeadlessShellLaunchOptions(args?: string[]): LaunchOptions {
  const options = getChromiumLaunchOptions(args)
  return { ...options, executablePath: findHeadlessShell() ?? options.executablePath }
}
