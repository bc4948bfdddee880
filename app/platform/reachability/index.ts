import type { NetInfoState } from '@react-native-community/netinfo';
import { NetInfo } from '../netInfo';
import { isOnOwnWifi } from '../wifi';
import type { Connection, Reachability } from './types';

export type * from './types';

const connectionOf = ({ type, isConnected, details }: NetInfoState): Connection => ({
  type: type === 'wifi' || type === 'cellular' || type === 'none' ? type : 'other',
  isConnected: isConnected === true,
  isConnectionExpensive: details?.isConnectionExpensive === true,
});

const reachability: Reachability = {
  getConnection: async () => connectionOf(await NetInfo.fetch()),
  isDisconnected: async () => (await NetInfo.fetch()).type === 'none' && !(await isOnOwnWifi()),
  addConnectionListener: (listener) => {
    // The library first reports the present state, sometimes repeatedly, and may repeat a state later.
    let reportedState: string | undefined;
    const remove = NetInfo.addEventListener((state) => {
      const connection = connectionOf(state);
      const currentState = JSON.stringify(connection);
      if (reportedState !== undefined && currentState !== reportedState) listener(connection);
      reportedState = currentState;
    });
    return { remove };
  },
};

export const { getConnection, isDisconnected, addConnectionListener } = reachability;
