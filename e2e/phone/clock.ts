/// <reference types="node" />
import { setImmediate, setTimeout } from 'node:timers/promises';

type Timer = { id: number; at: number; every?: number; work: () => void };

/** How many times faster than real time the clocks of the phone and the simulator run. */
export const CLOCK_SPEED = 20;

/**
 * A phone's clock and its timers. It stands still while the phone waits for an answer, which may take long on a busy
 * machine.
 */
export class PhoneClock {
  now = Date.now();
  private readonly timers = new Map<number, Timer>();
  private last = 0;

  after = (work: () => void, ms = 0, every?: number): number => {
    this.last += 1;
    this.timers.set(this.last, { id: this.last, at: this.now + Math.max(0, ms || 0), every, work });
    return this.last;
  };

  drop = (id: number): void => void this.timers.delete(id);

  /** Runs the next timer if it is due, or lets time pass until then. */
  async next(isWaiting: boolean): Promise<void> {
    // Let promises continue first.
    await setImmediate();
    const [timer] = [...this.timers.values()].sort((one, other) => one.at - other.at);
    const ahead = (timer?.at ?? this.now + 100) - this.now;
    if (!timer || ahead > 0) {
      await setTimeout(isWaiting ? 1 : ahead / CLOCK_SPEED);
      if (!isWaiting) this.now += ahead;
      return;
    }
    if (timer.every) timer.at = this.now + timer.every;
    else this.timers.delete(timer.id);
    timer.work();
  }
}
