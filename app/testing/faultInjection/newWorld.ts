/// <reference types="node" />
import { URL } from 'node:url';
import { configure, type Edition } from '#/core/settings';
import { type Asked, useFaultyLine } from '#/model/faultyLine.fixture';
import { useSimulator } from '#/testing/simulator';
import { type SimulatorOptions, startSimulator } from '../../../simulator/start';
import type { World } from '../../../simulator/world';
import { useJumpingTime } from './time';
import { FIRST_NEW_ID, WORLD_START_MS } from './worldState';

export type Surroundings = {
  site?: SimulatorOptions['site'];
  edition?: Edition;
  /** The Wi-Fi that the phone has joined. Without it, the hotel's. */
  wifi?: string;
};

/** Returns whether the phone asks for its own surroundings, which needs no line. */
export const isAboutPhone = ({ route }: Asked): boolean => /^\/phone\//.test(route);

/** Gives a file of tests a world that can be begun anew, always in the same state, and a line to it that can fail. */
export const useNewWorld = () => {
  const sim = useSimulator();
  const line = useFaultyLine(sim, '/');
  useJumpingTime();
  let lastRandom = 0;
  beforeAll(() => {
    for (const kind of ['debug', 'log', 'warn'] as const) jest.spyOn(console, kind).mockReturnValue();
    // React asks for the time at every turn, and what stands for the clock keeps every call.
    performance.now = () => Date.now();
    // The phone's own is slow, and the simulator reads every address with it.
    globalThis.URL = URL as typeof globalThis.URL;
    // Lots are spread so evenly that every name that is drawn has letters and digits, by which it is known.
    jest.spyOn(Math, 'random').mockImplementation(() => {
      lastRandom = (lastRandom + 0.618034) % 1;
      return lastRandom;
    });
  });

  const beginWorld = async ({ site, edition = 'intl', wifi }: Surroundings): Promise<World> => {
    await sim.close();
    jest.clearAllTimers();
    jest.setSystemTime(WORLD_START_MS);
    line.mend();
    lastRandom = 0;
    Object.assign(sim, await startSimulator({ site }));
    const { world } = sim;
    let last = FIRST_NEW_ID;
    world.nextId = () => ++last;
    // Who waits within a request would wait for a time that stands still.
    world.clock.wait = (ms) => Promise.resolve(void jest.advanceTimersByTime(ms));
    if (wifi) world.newPhone.ssid = wifi;
    configure({ edition });
    return world;
  };

  return { sim, line, beginWorld };
};
