// Runs the local service: `npx tsx local-service/main.ts`. Optional environment variables: API_PORT, PORT, PAGES,
// PBX_HOST.
import { resolve } from 'node:path'
import { startLocalService } from './service'

const service = await startLocalService({
  apiPort: Number(process.env.API_PORT ?? 0),
  webPort: Number(process.env.PORT ?? 0),
  ...(process.env.PBX_HOST && { pbxHost: process.env.PBX_HOST }),
  pages: process.env.PAGES ?? resolve(import.meta.dirname, '../dist/renderer'),
})
console.log(`web app   ${service.webUrl}/`)
console.log(`controls  ${service.apiUrl}/`)

for (const signal of ['SIGINT', 'SIGTERM'] as const) process.once(signal, () => void service.stop())
