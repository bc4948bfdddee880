import { useEffect, useReducer, useState } from 'react';
import type { CreationStage, NetworkConfigRequest } from '#/model/create/types';

export type Plan = { request: NetworkConfigRequest; scene: string; alias: string };
/** `start`: the internet lines take up their work. */
export type Stage = CreationStage | 'start' | 'check';

type Session = {
  networkId: string;
  timeStamp: number;
  stage: Stage;
  /** What is being done, until the user goes back to what he has entered. */
  plan?: Plan;
  /** It waits for the phone to be back on the devices' Wi-Fi. */
  isOffWifi?: boolean;
  /** The devices have another password than the one that they were found with. */
  isShut?: boolean;
  /** Set once the devices are configured: only the check is left. */
  configured?: { createNetTakeTime: number };
};

/** By the main devices. */
const underWay = new Map<string, Session>();
/** Those that made a network, by what was found before: who comes back to that doesn't make a second one. */
const made = new WeakMap<object, Session>();
const screens = new Set<() => void>();

/**
 * The creation of a network around a device, of which `found` tells what it was before. The wizard, left and opened again,
 * finds the one under way or, from the same finding, the one that has ended meanwhile.
 */
export const useSession = (serialNumber: string, found: object, begin: () => Session) => {
  const [session] = useState(() => underWay.get(serialNumber) ?? made.get(found) ?? begin());
  const [, redraw] = useReducer((count: number) => count + 1, 0);
  useEffect(() => {
    screens.add(redraw);
    return () => void screens.delete(redraw);
  }, []);
  return {
    session,
    change: (changes: Partial<Session>): void => {
      Object.assign(session, changes);
      for (const screen of screens) screen();
    },
    /** While this work lasts, others find the session. */
    during: async <Result>(work: () => Promise<Result>): Promise<Result> => {
      underWay.set(serialNumber, session);
      return work().finally(() => {
        underWay.delete(serialNumber);
        if (session.configured) made.set(found, session);
      });
    },
  };
};
