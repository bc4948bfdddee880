import { onHappening, room } from '../simulatedPhone';
import type { Connection, Reachability } from './types';

export type * from './types';

const reachability: Reachability = {
  getConnection: () => room<Connection>('connection'),
  isDisconnected: async () => globalThis.navigator?.onLine === false,
  addConnectionListener: (listener) => onHappening<Connection>('connection', listener),
};

export const { getConnection, isDisconnected, addConnectionListener } = reachability;
