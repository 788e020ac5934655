/** What somebody told the service to do at certain occasions, until it was done as often as told. */
export class Instructions<Occasion, Deed> {
  private told: { deed: Deed; fits: (occasion: Occasion) => boolean; left: number; spared: number }[] = []

  /** The first `spared` occasions pass. The function that it returns takes the instruction back. */
  tell(deed: Deed, fits: (occasion: Occasion) => boolean, times = 1, spared = 0): () => void {
    const entry = { deed, fits, left: times, spared }
    this.told.push(entry)
    return () => {
      this.told = this.told.filter(other => other !== entry)
    }
  }

  /** Those told for a number of times go first, in their order; then the latest of the lasting ones. */
  take(occasion: Occasion): Deed | undefined {
    const fitting = this.told.filter(entry => entry.fits(occasion) && --entry.spared < 0)
    const next = fitting.find(entry => Number.isFinite(entry.left)) ?? fitting.at(-1)
    if (next && --next.left <= 0) this.told = this.told.filter(entry => entry !== next)
    return next?.deed
  }

  clear(): void {
    this.told = []
  }
}
