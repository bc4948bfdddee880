import { onHappening, room } from '../simulatedPhone';
import type { Connection, Reachability } from './types';

export type * from './types';

const reachability: Reachability = {
  getConnection: () => room<Connection>('connection'),
  addConnectionListener: (listener) => onHappening<Connection>('connection', listener),
};

export const { getConnection, addConnectionListener } = reachability;
