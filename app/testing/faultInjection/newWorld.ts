/// <reference types="node" />
import { URL } from 'node:url';
import { configure, type Edition } from '#/core/settings';
import { type SentRequest, useFaultyLine } from '#/model/faultyLine.fixture';
import { useSimulator } from '#/testing/simulator';
import { type SimulatorOptions, startSimulator } from '../../../simulator/start';
import type { World } from '../../../simulator/world';
import { useJumpingTime } from './time';
import { FIRST_NEW_ID, WORLD_START_MS } from './worldState';

export type Surroundings = {
  site?: SimulatorOptions['site'];
  edition?: Edition;
  /** The Wi-Fi that the phone has joined. By default the hotel's. */
  wifi?: string;
};

/** Tells whether the simulated phone asks for its own surroundings, which needs no connection. */
export const isAboutPhone = ({ route }: SentRequest): boolean => /^\/phone\//.test(route);

/**
 * Gives a test file a simulated world that `beginWorld` restarts, each time with the same ids, times and random
 * numbers. The connection to it (`line`) can fail.
 */
export const useNewWorld = () => {
  const sim = useSimulator();
  const line = useFaultyLine(sim, '/');
  useJumpingTime();
  let lastRandom = 0;
  beforeAll(() => {
    for (const kind of ['debug', 'log', 'warn'] as const) jest.spyOn(console, kind).mockReturnValue();
    // React often reads the time, and the mocked clock would keep every call.
    performance.now = () => Date.now();
    // The phone's own `URL` is slow, and the simulator parses every address with it.
    globalThis.URL = URL as typeof globalThis.URL;
    // The numbers are spread evenly, so that each random name has letters and digits. `worldState.ts` knows them by
    // that.
    jest.spyOn(Math, 'random').mockImplementation(() => {
      lastRandom = (lastRandom + 0.618034) % 1;
      return lastRandom;
    });
  });

  /**
   * Starts the world anew, in the same state each time, for an edition of the application and a phone on this Wi-Fi.
   */
  const beginWorld = async ({ site, edition = 'intl', wifi }: Surroundings): Promise<World> => {
    await sim.close();
    jest.clearAllTimers();
    jest.setSystemTime(WORLD_START_MS);
    line.mend();
    lastRandom = 0;
    Object.assign(sim, await startSimulator({ site }));
    const { world } = sim;
    let lastId = FIRST_NEW_ID;
    world.nextId = () => ++lastId;
    // Time stands still during requests, so a pause within one would never end.
    world.clock.wait = (ms) => Promise.resolve(void jest.advanceTimersByTime(ms));
    if (wifi) world.newPhone.ssid = wifi;
    configure({ edition });
    return world;
  };

  return { sim, line, beginWorld };
};
