// Builds the scripts of the desktop shell into `dist/shell`, beside the pages in `dist/renderer`.
import { builtinModules } from 'node:module'
import { resolve } from 'node:path'
import { defineConfig, type Plugin } from 'vite'
import program from '../package.json' with { type: 'json' }
import { createSourceMapsPlugin } from '../scripts/build/source-maps.ts'

const outDir = resolve(import.meta.dirname, '../dist/shell')
const external = ['electron', ...builtinModules, /^node:/]

// Electron reads the name and version of the app from the `package.json` in the folder that it starts.
const manifest: Plugin = {
  name: 'manifest',
  applyToEnvironment: environment => environment.name === 'shell',
  generateBundle() {
    const { name, productName, version } = program
    const source = JSON.stringify({ name, productName, version, main: 'main.mjs' })
    this.emitFile({ type: 'asset', fileName: 'package.json', source })
  },
}

export default defineConfig({
  plugins: [manifest, createSourceMapsPlugin('shell')],
  root: import.meta.dirname,
  publicDir: false,
  cacheDir: resolve(import.meta.dirname, '../.cache/vite-shell'),
  environments: {
    shell: {
      consumer: 'server',
      resolve: { noExternal: true, external: ['electron'] },
      build: {
        outDir,
        emptyOutDir: true,
        sourcemap: 'hidden',
        target: 'node24',
        rolldownOptions: {
          input: { main: resolve(import.meta.dirname, 'main.ts') },
          external,
          output: { format: 'es', entryFileNames: '[name].mjs', chunkFileNames: '[name].mjs' },
        },
      },
    },
    // A sandboxed preload script can't import other files, so it is bundled into one.
    preload: {
      consumer: 'server',
      resolve: { noExternal: true, external: ['electron'] },
      build: {
        outDir,
        emptyOutDir: false,
        sourcemap: 'hidden',
        target: 'chrome140',
        rolldownOptions: {
          input: { preload: resolve(import.meta.dirname, 'preload.ts') },
          external,
          output: { format: 'cjs', entryFileNames: '[name].cjs' },
        },
      },
    },
  },
  builder: {
    buildApp: async ({ build, environments: { shell, preload } }) => {
      if (shell) await build(shell)
      if (preload) await build(preload)
    },
  },
})
