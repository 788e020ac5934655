// The requests that the phone sends to the service rather than to the PBX.
import { getSipDomain } from '../pbx/registrar'
import type { ServiceContext } from '../record-types'
import { defineRoutes, HttpError } from '../route-table'
import extensions from './extensions'

export default function phones({ pbx, realtime, get }: ServiceContext) {
  const { findOwn } = get(extensions)
  return {
    routes: defineRoutes({
      'GET /extensions/{id}/sip-connection-info/': ({ person, parameter }) => {
        const extension = findOwn(person, parameter('id'))
        return {
          domain: getSipDomain(extension),
          display_name: extension.name,
          username: extension.uuid,
          password: extension.sip_password,
          // This port is for desk phones. The app uses its own.
          registration_servers: pbx ? [{ sip_host: pbx.host, sip_port: 5061 }] : [],
        }
      },
      'GET /app/v1/calls/{uuid}/': ({ person, parameter }) => {
        const uuid = parameter('uuid')
        const status =
          pbx?.getCallStatus(uuid, person.pbx_ids) ?? realtime.getCallStatus(uuid, person.pbx_ids)
        if (!status) throw new HttpError(404, { message: 'Not found.' })
        return { status }
      },
      'POST /app/v1/extensions/{extensionId}/click-to-call/': ({ person, parameter, text, read }) => {
        const extension = findOwn(person, parameter('extensionId'))
        pbx?.connect(extension, text('phone_number'), { isIntercom: read('auto_answer') === true })
      },
    }),
  }
}
