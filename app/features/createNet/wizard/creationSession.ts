import { useEffect, useReducer, useState } from 'react';
import type { CreationStage, NetworkConfigRequest } from '#/model/create/types';

export type Plan = { request: NetworkConfigRequest; scene: string; alias: string };
/** `start`: the Internet lines are starting. */
export type Stage = CreationStage | 'start' | 'check';

type Session = {
  networkId: string;
  timeStamp: number;
  stage: Stage;
  /** What is being done, until the user edits his entries again. */
  plan?: Plan;
  /** Waits until the phone is back on the devices' Wi-Fi. */
  isOffWifi?: boolean;
  /** The password of the devices has changed since they were found. */
  isPasswordChanged?: boolean;
  /** Set once the devices are configured: only the check is left. */
  configured?: { createNetTakeTime: number };
};

/** By the main devices' serial numbers. */
const underWay = new Map<string, Session>();
/** Finished sessions by what was found, so that going back there doesn't create a second network. */
const made = new WeakMap<object, Session>();
const screens = new Set<() => void>();

/**
 * The creation of a network around a device. A wizard that is opened again finds the running session, or the finished one for
 * the same `found`.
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
    /** Other screens find the session while `work` runs. */
    during: async <Result>(work: () => Promise<Result>): Promise<Result> => {
      underWay.set(serialNumber, session);
      return work().finally(() => {
        underWay.delete(serialNumber);
        if (session.configured) made.set(found, session);
      });
    },
  };
};
