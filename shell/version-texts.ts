// Formats the version and the operating system for users and servers.
import type { Machine } from './machine'

export function formatVersion(version: string, channel: string): string {
  // An empty channel counts as production, so no version ends in a bare hyphen.
  return channel && channel !== 'prod' ? `${version}-${channel}` : version
}

export function composeUserAgent(app: { name: string; version: string }, shellVersion: string): string {
  return `${app.name} (${app.version}) / Electron (${shellVersion})`
}

function formatOperatingSystem({ platform, version }: Machine): string {
  if (platform === 'darwin') return `macOS ${version}`
  if (platform !== 'win32') return `${platform} ${version}`
  // Windows 11 still reports 10.0, so only the third part tells it apart: '10.0.22631' gives
  // 22631, which is Windows 11. Without a third part this is NaN, and the comparison falls to 10.
  const build = Number(version.split('.')[2])
  return `Windows ${build >= 22_000 ? 11 : 10} (${version})`
}

export function formatElectronAndSystem(machine: Machine, shellVersion: string): string {
  return [`Electron ${shellVersion}`, machine.arch, formatOperatingSystem(machine)].join(' · ')
}
