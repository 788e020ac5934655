// Replaces the cloud's log service, and the identity pool that provides its credentials.
import type { IncomingMessage, ServerResponse } from 'node:http'
import { readText, sendJson } from './sink'

interface CloudRequest {
  logStreamName?: string
  logEvents?: { message: string; timestamp: number }[]
}

const IDENTITY = 'us-west-2:00000000-0000-4000-8000-000000000001'
const HOUR_S = 3600

export class CloudLog {
  /** The lines of each stream, as they arrived. */
  readonly streams = new Map<string, string[]>()

  async handleRequest(request: IncomingMessage, response: ServerResponse): Promise<void> {
    const text = await readText(request)
    const operation = String(request.headers['x-amz-target']).split('.')[1]
    const body = text ? this.createResponse(operation, JSON.parse(text)) : {}
    if (body) sendJson(request, response, body)
    else sendJson(request, response, { __type: 'ResourceNotFoundException', message: 'No such stream.' }, 400)
  }

  private createResponse(operation: string | undefined, request: CloudRequest): object | undefined {
    const { logStreamName = '', logEvents = [] } = request
    switch (operation) {
      case 'GetId':
        return { IdentityId: IDENTITY }
      case 'GetCredentialsForIdentity': {
        const Expiration = Date.now() / 1000 + HOUR_S
        return {
          IdentityId: IDENTITY,
          Credentials: { AccessKeyId: 'local', SecretKey: 'local', SessionToken: 'local', Expiration },
        }
      }
      case 'DescribeLogStreams':
        return { logStreams: [...this.streams.keys()].map(logStreamName => ({ logStreamName })) }
      case 'CreateLogStream':
        this.streams.set(logStreamName, [])
        return {}
      case 'PutLogEvents': {
        const lines = this.streams.get(logStreamName)
        lines?.push(...logEvents.map(({ message }) => message))
        return lines && {}
      }
      default:
        return undefined
    }
  }
}
