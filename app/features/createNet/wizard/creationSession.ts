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
const runningSessions = new Map<string, Session>();
/** Finished sessions by what was found, so that going back there doesn't create a second network. */
const finishedSessions = new WeakMap<object, Session>();
const redrawers = new Set<() => void>();

/**
 * Returns the session of a network's creation: how far it is, also after the wizard was closed. Opened again, the
 * wizard finds the session that still runs for the device, or the finished one for the same `foundDevices`.
 * `changeSession` also redraws all screens that show a session.
 */
export const useSession = (serialNumber: string, foundDevices: object, createSession: () => Session) => {
  const [session] = useState(
    () => runningSessions.get(serialNumber) ?? finishedSessions.get(foundDevices) ?? createSession(),
  );
  const [, redraw] = useReducer((count: number) => count + 1, 0);
  useEffect(() => {
    redrawers.add(redraw);
    return () => void redrawers.delete(redraw);
  }, []);
  return {
    session,
    changeSession: (changes: Partial<Session>): void => {
      Object.assign(session, changes);
      for (const redrawScreen of redrawers) redrawScreen();
    },
    /** Other screens find the session while `work` runs. */
    runInSession: async <Result>(work: () => Promise<Result>): Promise<Result> => {
      runningSessions.set(serialNumber, session);
      return work().finally(() => {
        runningSessions.delete(serialNumber);
        if (session.configured) finishedSessions.set(foundDevices, session);
      });
    },
  };
};
