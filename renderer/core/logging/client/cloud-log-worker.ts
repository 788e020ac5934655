// A worker that sends log lines to the cloud. Serializing and signing thousands of lines would block the page.
import {
  CloudWatchLogsClient,
  CreateLogStreamCommand,
  DescribeLogStreamsCommand,
  type InputLogEvent,
  PutLogEventsCommand,
} from '@aws-sdk/client-cloudwatch-logs'
import { fromCognitoIdentityPool } from '@aws-sdk/credential-provider-cognito-identity'

const SHIPPER_REGION = 'us-west-2'

export interface CloudLogSettings {
  logGroup: string
  identityPoolId: string
  /** If `logHost` or `identityHost` is empty, the default host of the cloud service is used. */
  logHost: string
  identityHost: string
}

/** A request of the page to this worker. */
export type CloudLogRequest = { settings: CloudLogSettings; logStreamName: string } & (
  | { task: 'put'; events: InputLogEvent[]; renewsCredentials: boolean }
  | { task: 'ensureStream' }
)

export interface CloudLogResponse {
  id: number
  /** The error without fields that can't be sent to the page. Undefined after success. */
  error?: { name: string; message: string; __type?: string; $metadata?: object; $retryable?: object }
}

let client: CloudWatchLogsClient | undefined

addEventListener('message', async ({ data }: MessageEvent<CloudLogRequest & { id: number }>) => {
  const response: CloudLogResponse = { id: data.id }
  try {
    await handleRequest(data)
  } catch (error) {
    response.error = serializeError(error)
  }
  postMessage(response)
})

async function handleRequest(request: CloudLogRequest): Promise<void> {
  const { settings, logStreamName } = request
  const stream = { logGroupName: settings.logGroup, logStreamName }
  if (request.task === 'put') {
    // The client refreshes its credentials in time. If they are rejected all the same, a new client gets new ones.
    if (request.renewsCredentials) client = undefined
    client ??= createClient(settings)
    await client.send(new PutLogEventsCommand({ ...stream, logEvents: request.events }))
  } else {
    client ??= createClient(settings)
    if (!(await hasStream(client, stream))) await createStream(client, stream)
  }
}

interface Stream {
  logGroupName: string
  logStreamName: string
}

async function hasStream(client: CloudWatchLogsClient, { logGroupName, logStreamName }: Stream) {
  const command = new DescribeLogStreamsCommand({ logGroupName, logStreamNamePrefix: logStreamName })
  const { logStreams = [] } = await client.send(command)
  return logStreams.some(stream => stream.logStreamName === logStreamName)
}

async function createStream(client: CloudWatchLogsClient, stream: Stream): Promise<void> {
  try {
    await client.send(new CreateLogStreamCommand(stream))
  } catch (error) {
    // Another window may have just created the stream.
    if (!(error instanceof Error) || error.name !== 'ResourceAlreadyExistsException') throw error
  }
}

function createClient({ identityPoolId, logHost, identityHost }: CloudLogSettings): CloudWatchLogsClient {
  return new CloudWatchLogsClient({
    region: SHIPPER_REGION,
    endpoint: logHost,
    // `log-shipping.ts` handles retries.
    maxAttempts: 1,
    credentials: fromCognitoIdentityPool({
      identityPoolId,
      clientConfig: { region: SHIPPER_REGION, endpoint: identityHost },
    }),
  })
}

function serializeError(error: unknown): NonNullable<CloudLogResponse['error']> {
  if (!(error instanceof Error)) return { name: 'Error', message: String(error) }
  const details: Record<string, unknown> = {}
  for (const key of ['__type', '$metadata', '$retryable']) {
    const value = Reflect.get(error, key)
    if (value !== undefined) details[key] = JSON.parse(JSON.stringify(value))
  }
  return { name: error.name, message: error.message, ...details }
}
