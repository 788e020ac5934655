// The client of the cloud log. It is heavy: only `log-shipping.ts` loads it, with the first lines.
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
  /** The cloud's own hosts when empty. */
  logHost: string
  identityHost: string
}

export class CloudLogClient {
  readonly #settings: CloudLogSettings
  #client: CloudWatchLogsClient

  constructor(settings: CloudLogSettings) {
    this.#settings = settings
    this.#client = createClient(settings)
  }

  /** The credentials that it has are renewed in time; this is for when they are refused nevertheless. */
  renewCredentials(): void {
    this.#client = createClient(this.#settings)
  }

  async putEvents(logStreamName: string, logEvents: InputLogEvent[]): Promise<void> {
    await this.#client.send(new PutLogEventsCommand({ ...this.#group(), logStreamName, logEvents }))
  }

  async hasStream(logStreamName: string): Promise<boolean> {
    const command = new DescribeLogStreamsCommand({ ...this.#group(), logStreamNamePrefix: logStreamName })
    const { logStreams = [] } = await this.#client.send(command)
    return logStreams.some(stream => stream.logStreamName === logStreamName)
  }

  async createStream(logStreamName: string): Promise<void> {
    try {
      await this.#client.send(new CreateLogStreamCommand({ ...this.#group(), logStreamName }))
    } catch (error) {
      // Another window was faster.
      if (!(error instanceof Error) || error.name !== 'ResourceAlreadyExistsException') throw error
    }
  }

  #group() {
    return { logGroupName: this.#settings.logGroup }
  }
}

function createClient({ identityPoolId, logHost, identityHost }: CloudLogSettings): CloudWatchLogsClient {
  return new CloudWatchLogsClient({
    region: SHIPPER_REGION,
    ...(logHost && { endpoint: logHost }),
    // Whoever sends the lines knows best when to try again.
    maxAttempts: 1,
    credentials: fromCognitoIdentityPool({
      identityPoolId,
      clientConfig: { region: SHIPPER_REGION, ...(identityHost && { endpoint: identityHost }) },
    }),
  })
}
