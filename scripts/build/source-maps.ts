// Source maps make crash reports readable, but belong neither on a public server nor into a package.
import { mkdirSync, rmSync, writeFileSync } from 'node:fs'
import { dirname, resolve } from 'node:path'
import type { Plugin } from 'vite'

const folder = resolve(import.meta.dirname, '../../dist/source-maps')

/** Creates a Vite plugin that writes the source maps to `dist/source-maps/<name>` instead of beside the scripts. */
export function createSourceMapsPlugin(name: string): Plugin {
  return {
    name: 'separate-source-maps',
    apply: 'build',
    buildStart() {
      const { emptyOutDir } = this.environment.config.build
      if (emptyOutDir) rmSync(resolve(folder, name), { recursive: true, force: true })
    },
    generateBundle: {
      // Vite first inserts a line into scripts with dynamic imports, and updates their source maps.
      order: 'post',
      handler(_options, bundle) {
        for (const [fileName, file] of Object.entries(bundle)) {
          if (file.type !== 'asset' || !fileName.endsWith('.map')) continue
          const path = resolve(folder, name, fileName)
          mkdirSync(dirname(path), { recursive: true })
          writeFileSync(path, file.source)
          delete bundle[fileName]
        }
      },
    },
  }
}
