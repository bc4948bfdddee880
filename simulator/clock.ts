/// <reference types="node" />

/** The one clock of a world. It may run faster than the wall's, so that tests need not wait. */
export class Clock {
  private readonly started = Date.now();
  private readonly timers = new Set<NodeJS.Timeout>();
  private moved = 0;

  constructor(readonly speed = 1) {}

  /** Milliseconds since the epoch, as this world sees it. */
  now(): number {
    return Math.round(this.started + (Date.now() - this.started) * this.speed) + this.moved;
  }

  /** Puts the clock to another time. What waits for `after` doesn't notice. */
  moveTo(time: number): void {
    this.moved += time - this.now();
  }

  after(ms: number, work: () => void): void {
    const timer = setTimeout(() => {
      this.timers.delete(timer);
      work();
    }, ms / this.speed);
    this.timers.add(timer);
  }

  wait(ms: number): Promise<void> {
    return new Promise((resolve) => this.after(ms, resolve));
  }

  close(): void {
    for (const timer of this.timers) clearTimeout(timer);
    this.timers.clear();
  }
}
