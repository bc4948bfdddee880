/// <reference types="node" />

/** The clock of a world. It can run faster than real time, so that tests need not wait. */
export class Clock {
  private readonly started = Date.now();
  private readonly timers = new Set<NodeJS.Timeout>();
  private moved = 0;

  constructor(readonly speed = 1) {}

  /** Milliseconds since the epoch, in this world. */
  now(): number {
    return Math.round(this.started + (Date.now() - this.started) * this.speed) + this.moved;
  }

  /** Sets the clock to another time. Work that waits in `after` isn't affected. */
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
