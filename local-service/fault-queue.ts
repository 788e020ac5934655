/** Simulated faults. Each applies to a number of requests that match it. */
export class FaultQueue<Target, Fault> {
  private entries: {
    fault: Fault
    matches: (target: Target) => boolean
    remaining: number
    skip: number
  }[] = []

  /** Adds a fault, and returns the function that removes it. The first `skip` matching requests succeed. */
  add(fault: Fault, matches: (target: Target) => boolean, times = 1, skip = 0): () => void {
    const entry = { fault, matches, remaining: times, skip }
    this.entries.push(entry)
    return () => {
      this.entries = this.entries.filter(other => other !== entry)
    }
  }

  /**
   * Returns the fault for a request, and counts it. Faults with a limited number of times go first, in their order, and
   * then the latest unlimited one.
   */
  consume(target: Target): Fault | undefined {
    const matching = this.entries.filter(entry => entry.matches(target) && --entry.skip < 0)
    const next = matching.find(entry => Number.isFinite(entry.remaining)) ?? matching.at(-1)
    if (next && --next.remaining <= 0) this.entries = this.entries.filter(entry => entry !== next)
    return next?.fault
  }

  clear(): void {
    this.entries = []
  }
}
