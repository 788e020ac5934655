// Packages the built app for users. The environment variable `PARTNER_ID` selects the edition of a partner, and
// `BUILD_ENV` the release channel.
import { existsSync, readFileSync } from 'node:fs'
import { resolve } from 'node:path'
import type { Configuration } from 'electron-builder'
import { composeDeployment } from '../../shell/deployment'
import { afterPack } from './after-pack'
import { beforePack } from './before-pack'
import { readPartnerEdition } from './partner-edition'
import { writeVersionFile } from './version-file'

export default function getPackageConfiguration(): Configuration {
  const { PARTNER_ID: partner = 'default', BUILD_ENV: channel = 'prod' } = process.env
  const edition = partner === 'default' ? undefined : readPartnerEdition(process.cwd(), partner)
  // The packaged app reads the same settings.
  const program = JSON.parse(readFileSync(resolve(process.cwd(), 'package.json'), 'utf8'))
  const deployment = composeDeployment(program.deployment)
  const { endpoint, region, publisher, bucket: defaultBucket } = deployment.updates
  const bucket = edition ? edition.bucket : defaultBucket
  // The app links to the installer by this name for users who have to install manually.
  const installerSuffix = channel === 'prod' ? '' : `-${channel}`
  const entitlements = 'resources/mac/entitlements.plist'
  const deskPhones = `node_modules/${deployment.deskPhones.module}`
  if (!existsSync(resolve(process.cwd(), deskPhones))) {
    console.warn(
      `This package can't control desk phones: ${deskPhones} is missing. See "Packages" in README.md.`,
    )
  }
  return {
    directories: { output: 'dist/packages', buildResources: 'resources' },
    // The builds already contain all other modules.
    beforeBuild: async () => false,
    files: [
      'package.json',
      { from: 'dist/shell', to: 'shell' },
      { from: 'dist/renderer', to: 'renderer' },
      { from: deskPhones, to: deskPhones },
    ],
    asarUnpack: `${deskPhones}/**`,
    // Otherwise any program could run its own script as this app, and so with its access to the microphone.
    electronFuses: {
      runAsNode: false,
      enableNodeOptionsEnvironmentVariable: false,
      enableNodeCliInspectArguments: false,
    },
    extraMetadata: {
      main: 'shell/main.mjs',
      buildEnv: channel,
      ...(edition && {
        name: `vantri-${partner}`,
        productName: edition.partnerName,
        partnerId: partner,
        partnerBucket: edition.bucket,
        appId: edition.appId,
      }),
    },
    ...(edition && { appId: edition.appId }),
    beforePack,
    afterPack,
    afterAllArtifactBuild: async ({ outDir }) => {
      writeVersionFile(outDir, channel, program.version)
      return []
    },
    // The app rejects an update with another signature.
    publish: bucket
      ? { provider: 's3', endpoint, region, bucket, path: channel, publisherName: [publisher] }
      : null,
    win: { target: 'nsis', icon: edition?.iconPath.win ?? 'resources/win/icon.ico' },
    nsis: {
      artifactName: `\${productName} Setup${installerSuffix}.\${ext}`,
      oneClick: false,
      perMachine: true,
      // Tells the updater that the installer needs administrator rights, and adds the helper that requests them.
      packElevateHelper: true,
      include: `resources/win/${edition ? 'installer-generated' : 'installer'}.nsh`,
    },
    mac: {
      category: 'public.app-category.business',
      icon: edition ? (edition.iconPath.mac ?? null) : 'resources/mac/icon.icns',
      entitlements,
      // One of the helper processes uses the sound devices.
      entitlementsInherit: entitlements,
      extendInfo: { NSMicrophoneUsageDescription: 'The people you call hear you through the microphone.' },
      // The Windows installer registers these protocols itself.
      protocols: { name: 'Calls', schemes: ['tel', 'vantri'] },
    },
    dmg: { artifactName: `\${productName}${installerSuffix}.\${ext}` },
  }
}
