import NetInfo, { type NetInfoState } from '@react-native-community/netinfo';
import type { Connection, Reachability } from './types';

export type * from './types';

const told = ({ type, isConnected, details }: NetInfoState): Connection => ({
  type: type === 'wifi' || type === 'cellular' || type === 'none' ? type : 'other',
  isConnected: isConnected === true,
  isConnectionExpensive: details?.isConnectionExpensive === true,
});

const reachability: Reachability = {
  getConnection: async () => told(await NetInfo.fetch()),
  addConnectionListener: (listener) => {
    // The library starts by telling the present state, which is no change.
    let first = true;
    const remove = NetInfo.addEventListener((state) => {
      if (!first) listener(told(state));
      first = false;
    });
    return { remove };
  },
};

export const { getConnection, addConnectionListener } = reachability;
