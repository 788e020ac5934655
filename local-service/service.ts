// Stands in for the hosted service: its API on one port, the host of the web app on another, all data in memory.
import { type ArrivedRequest, createApi } from './api'
import { createControlPage } from './control-page'
import { Faults } from './faults'
import { People } from './people'
import { openPort } from './port'
import { createRoutes } from './routes'
import { createSeed, type Seed } from './seed'
import { createSentences } from './sentences'
import { createShortSignIn, SHORT_SIGN_IN_PATH } from './short-sign-in'
import { createWebHost } from './web-host'

interface LocalServiceOptions {
  /** Free ports, unless given. */
  apiPort?: number
  webPort?: number
  /** The folder of the built pages; without it the web app's host has only its version. */
  pages?: string
  seed?: Seed
}

export interface LocalService {
  apiUrl: string
  webUrl: string
  people: People
  faults: Faults
  /** What arrived at the API, the oldest first. */
  requests: readonly ArrivedRequest[]
  /** Ends at once whatever is still open. */
  stop: () => Promise<void>
}

export async function startLocalService(options: LocalServiceOptions = {}): Promise<LocalService> {
  const { apiPort = 0, webPort = 0, pages, seed = createSeed() } = options
  const api = await openPort(apiPort)
  const web = await openPort(webPort).catch(async error => {
    await api.close()
    throw error
  })
  const apiUrl = `http://127.0.0.1:${api.number}`
  const webUrl = `http://localhost:${web.number}`

  const faults = new Faults()
  const now = () => Date.now() + faults.clockSkewMs
  const people = new People(seed.people, now)
  const requests: ArrivedRequest[] = []
  const stopping = new AbortController()
  const routes = createRoutes(seed, people)

  const controlOrigins = [apiUrl, `http://localhost:${api.number}`]
  const answerControls = createControlPage({
    sentences: createSentences(people, faults, routes),
    people,
    requests,
    origins: controlOrigins,
    webUrl,
  })
  const answerApi = createApi({ routes, people, faults, requests, stopping: stopping.signal })
  api.serve((request, response, address) =>
    address.pathname === '/' ? answerControls(request, response) : answerApi(request, response, address),
  )

  const answerSignIn = createShortSignIn(people, controlOrigins)
  const answerPages = createWebHost({ pages, apiUrl, webUrl, now })
  web.serve((request, response, address) =>
    address.pathname === SHORT_SIGN_IN_PATH
      ? answerSignIn(request, response)
      : answerPages(request, response, address),
  )

  return {
    apiUrl,
    webUrl,
    people,
    faults,
    requests,
    stop: async () => {
      const closed = Promise.all([api.close(), web.close()])
      stopping.abort()
      await closed
    },
  }
}
