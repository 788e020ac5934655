// `npm run -s page-policy -- settings.json`: prints the `Content-Security-Policy` for a web server that puts these
// settings into the pages. Without a file it uses DEPLOYMENT_SETTINGS, or else the settings of the repository.
import { readFileSync } from 'node:fs'
import { resolve } from 'node:path'
import { createContentSecurityPolicy } from '../renderer/core/platform/content-security-policy'

const defaultFile = resolve(import.meta.dirname, '../renderer/core/platform/deployment.json')
const [file] = process.argv.slice(2)
const settings = (!file && process.env.DEPLOYMENT_SETTINGS) || readFileSync(file ?? defaultFile, 'utf8')
console.log(createContentSecurityPolicy(JSON.parse(settings)))
