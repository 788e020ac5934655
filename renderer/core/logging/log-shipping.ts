// Where the lines of known users go besides the console. The shipper itself is heavy and arrives late:
// it makes itself known here, and until then nothing is shipped.

/** Carries the lines of one log stream; failures are its own affair. */
export interface LogShipper {
  log: (line: string) => void
  flush: () => Promise<void>
}

type ShipperFinder = (streamName: string) => LogShipper

let findShipper: ShipperFinder | undefined

export function connectLogShipping(finder: ShipperFinder | undefined): void {
  findShipper = finder
}

export function getLogShipper(streamName: string): LogShipper | undefined {
  return findShipper?.(streamName)
}
