/** Instructions for certain events, each for a number of times. */
export class Instructions<Occasion, Deed> {
  private instructions: {
    deed: Deed
    fits: (occasion: Occasion) => boolean
    left: number
    spared: number
  }[] = []

  /** Adds an instruction, and returns the function that removes it. Skips the first `spared` matching events. */
  tell(deed: Deed, fits: (occasion: Occasion) => boolean, times = 1, spared = 0): () => void {
    const entry = { deed, fits, left: times, spared }
    this.instructions.push(entry)
    return () => {
      this.instructions = this.instructions.filter(other => other !== entry)
    }
  }

  /**
   * Returns the instruction for an event. Those with a limited number go first, in their order, and then the latest
   * unlimited one.
   */
  take(occasion: Occasion): Deed | undefined {
    const fitting = this.instructions.filter(entry => entry.fits(occasion) && --entry.spared < 0)
    const next = fitting.find(entry => Number.isFinite(entry.left)) ?? fitting.at(-1)
    if (next && --next.left <= 0) this.instructions = this.instructions.filter(entry => entry !== next)
    return next?.deed
  }

  clear(): void {
    this.instructions = []
  }
}
