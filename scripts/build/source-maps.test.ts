import { mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { SourceMap } from 'node:module'
import { tmpdir } from 'node:os'
import { join, resolve } from 'node:path'
import { build } from 'vite'
import { expect, it } from 'vitest'
import { createSourceMapsPlugin } from './source-maps'

const maps = resolve(import.meta.dirname, '../../dist/source-maps/example')

it('points to the right lines of a script that loads a page with styles', async () => {
  const root = mkdtempSync(join(tmpdir(), 'source-maps-'))
  try {
    writeFileSync(join(root, 'index.html'), '<script type="module" src="./main.js"></script>')
    writeFileSync(join(root, 'main.js'), "console.log('marked')\n\nimport('./page.js')\n")
    writeFileSync(join(root, 'page.js'), "import './page.css'\nconsole.log('page')\n")
    writeFileSync(join(root, 'page.css'), 'body { margin: 0 }')
    await build({
      configFile: false,
      root,
      logLevel: 'error',
      plugins: [createSourceMapsPlugin('example')],
      build: { sourcemap: 'hidden' },
    })
    const name = readdirSync(join(root, 'dist/assets')).find(file => /^index-.*\.js$/.test(file)) ?? ''
    const lines = readFileSync(join(root, 'dist/assets', name), 'utf8').split('\n')
    const line = lines.findIndex(text => text.includes('marked'))
    const map = new SourceMap(JSON.parse(readFileSync(join(maps, `assets/${name}.map`), 'utf8')))
    expect(map.findEntry(line, lines[line]?.indexOf('marked') ?? 0)).toMatchObject({
      originalSource: expect.stringMatching(/main\.js$/),
      originalLine: 0,
    })
  } finally {
    rmSync(root, { recursive: true })
    rmSync(maps, { recursive: true, force: true })
  }
})
