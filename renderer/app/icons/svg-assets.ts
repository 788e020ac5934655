import type { ComponentType } from 'react'
import type { SvgImageProps } from '@/ui/icons/svg-image'

export interface SvgAssetEntry {
  name: string
  folder: string
  fullPath: string
  Component: ComponentType<SvgImageProps>
}

const ASSETS = import.meta.glob<ComponentType<SvgImageProps>>('../../ui/icons/{flag,icon}-*.tsx', {
  import: 'default',
})

/** Loads the components of the project's own icons and flags, sorted by folder and name. */
export async function loadSvgAssetEntries(): Promise<SvgAssetEntry[]> {
  const entries = await Promise.all(
    Object.entries(ASSETS).map(async ([fullPath, load]) => ({
      ...parseAssetPath(fullPath),
      fullPath,
      Component: await load(),
    })),
  )
  return entries.sort((a, b) => a.folder.localeCompare(b.folder) || a.name.localeCompare(b.name))
}

export function parseAssetPath(path: string): { name: string; folder: string } {
  const [name = '', folder = ''] = path.split('/').reverse()
  return { name: name.replace(/\.(svg|tsx)$/, ''), folder }
}
