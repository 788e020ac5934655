// Stands in for the hosted service: its API on one port, the host of the web app on another, all data in memory.
import { type ArrivedRequest, createApi } from './api'
import { createControlPage } from './control-page'
import {
  type Addresses,
  ANALYTICS_PATH,
  CLOUD_LOG_PATH,
  type Companions,
  CRASH_REPORTS_PATH,
} from './deployment'
import { Faults } from './faults'
import { FileStorage } from './file-storage'
import { findKinds, type Kinds, makeKinds } from './kind'
import { answerOutsidePage, isOutsidePage } from './outside-pages'
import type { SipPbx } from './pbx/sip-pbx'
import { People } from './people'
import { openPort } from './port'
import { Realtime } from './realtime/realtime'
import passwordResets from './records/password-resets'
import releases from './records/releases'
import { BUCKET_PATH } from './releases/release-bucket'
import { createSeed, type Seed } from './seed'
import { createSentences } from './sentences'
import { createShortSignIn, SHORT_SIGN_IN_PATH } from './short-sign-in'
import { Analytics } from './sinks/analytics'
import { CloudLog } from './sinks/cloud-log'
import { CrashReports } from './sinks/crash-reports'
import { answerSupportChat, SUPPORT_CHAT_PATH } from './support-chat/support-chat'
import { createWebHost } from './web-host'

interface LocalServiceOptions extends Companions {
  /** Free ports, unless given. */
  apiPort?: number
  webPort?: number
  /** The folder of the built pages; without it the web app's host has only its version. */
  pages?: string
  seed?: Seed
  /**
   * The address at which softphones find a PBX; without it there is none. The port is always the same, so
   * services that run side by side take different ones: 127.0.0.1, 127.0.0.2 …
   */
  pbxHost?: string
}

export interface LocalService {
  apiUrl: string
  webUrl: string
  /** For the settings of pages that another host serves. */
  addresses: Addresses
  people: People
  faults: Faults
  /** Throws unless the service was started with an address for it. */
  pbx: SipPbx
  files: FileStorage
  /** What a kind of records offers: `get(messageGroups).receiveText(…)`. */
  get: Kinds['get']
  /** What arrived at the API, the oldest first. */
  requests: readonly ArrivedRequest[]
  /** What pages hear without asking: texts and the calls on people's desks. */
  realtime: Realtime
  /** What people did, and the flags of their features. */
  analytics: Analytics
  /** What failed in the pages, and the traces of what they did. */
  crashReports: CrashReports
  /** The log lines of signed-in users. */
  cloudLog: CloudLog
  /** Ends at once whatever is still open. */
  stop: () => Promise<void>
}

export async function startLocalService(options: LocalServiceOptions = {}): Promise<LocalService> {
  const { apiPort = 0, webPort = 0, pages, seed = createSeed(), pbxHost } = options
  const api = await openPort(apiPort)
  const web = await openPort(webPort).catch(async error => {
    await api.close()
    throw error
  })
  const storage = await openPort(0)
  const pbx = pbxHost
    ? await startPbx(pbxHost, seed).catch(async error => {
        await Promise.all([api.close(), web.close(), storage.close()])
        throw error
      })
    : undefined
  const apiUrl = `http://127.0.0.1:${api.number}`
  const webUrl = `http://localhost:${web.number}`

  const faults = new Faults()
  const now = () => Date.now() + faults.clockSkewMs
  const people = new People(seed.people, now)
  const requests: ArrivedRequest[] = []
  const stopping = new AbortController()
  const files = new FileStorage(`http://127.0.0.1:${storage.number}`, now)
  storage.serve(files.answer)
  const realtime = new Realtime(seed, people, now)
  const kinds = makeKinds(await findKinds(), { data: seed, people, files, pbx, realtime, webUrl, now })

  api.upgrade((request, socket, head, address) => realtime.accept(request, socket, head, address))
  const analytics = new Analytics()
  const crashReports = new CrashReports()
  const cloudLog = new CloudLog()

  const controlOrigins = [apiUrl, `http://localhost:${api.number}`]
  const answerControls = createControlPage({
    sentences: createSentences({ people, faults, kinds, files, pbx, realtime, analytics }),
    people,
    extensions: seed.extensions,
    mails: kinds.get(passwordResets).mails,
    requests,
    origins: controlOrigins,
    webUrl,
  })
  const { bucket, web: webRelease } = kinds.get(releases)
  const answerApi = createApi({ routes: kinds.routes, people, faults, requests, stopping: stopping.signal })
  api.serve((request, response, address) => {
    if (address.pathname === '/') return answerControls(request, response)
    if (isOutsidePage(address)) return answerOutsidePage(address, response)
    if (address.pathname === SUPPORT_CHAT_PATH) return answerSupportChat(response)
    if (address.pathname.startsWith(ANALYTICS_PATH)) {
      return analytics.answer(request, response, address.pathname.slice(ANALYTICS_PATH.length))
    }
    if (address.pathname.startsWith(CRASH_REPORTS_PATH)) return crashReports.answer(request, response)
    if (address.pathname.startsWith(CLOUD_LOG_PATH)) return cloudLog.answer(request, response)
    if (address.pathname.startsWith(`${BUCKET_PATH}/`)) return bucket.answer(response, address.pathname)
    return answerApi(request, response, address)
  })

  const answerSignIn = createShortSignIn(people, controlOrigins)
  const addresses = { apiUrl, webUrl, filesUrl: files.origin, pbxUrl: pbx?.url }
  const answerPages = createWebHost({
    pages,
    addresses,
    companions: options,
    release: webRelease,
    now,
  })
  web.serve((request, response, address) =>
    address.pathname === SHORT_SIGN_IN_PATH
      ? answerSignIn(request, response)
      : answerPages(request, response, address),
  )

  return {
    apiUrl,
    webUrl,
    addresses,
    people,
    get: kinds.get,
    faults,
    files,
    get pbx() {
      if (!pbx) throw new Error('Start the local service with `pbxHost` to have a PBX.')
      return pbx
    },
    requests,
    realtime,
    analytics,
    crashReports,
    cloudLog,
    stop: async () => {
      const closed = Promise.all([api.close(), web.close(), storage.close(), pbx?.stop()])
      stopping.abort()
      await closed
    },
  }
}

/** Its libraries are heavy, and most runs need none. */
async function startPbx(host: string, seed: Seed): Promise<SipPbx> {
  const { SipPbx } = await import('./pbx/sip-pbx')
  const pbx = new SipPbx(host, seed)
  await pbx.start()
  return pbx
}
