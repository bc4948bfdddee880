import { useState } from 'react';
import { useWrite } from '#/core/useWrite';
import { checkWifiConnect, waitConnectCurrentWifi } from '#/services/device/phoneWifi';
import { checkNewNetwork } from '../domain/checkNewNetwork';
import type { Created } from '../routes';

type State = Pick<Created, 'network' | 'isConnectNetwork' | 'isOnline'>;

/** Whether the new network works, and another look once the user has joined its Wi-Fi or mended its line. */
export const useReached = ({ network, ssidName, isConnectNetwork, isOnline }: Created, onOnline: () => void) => {
  const [state, setState] = useState<State>({ network, isConnectNetwork, isOnline });
  const again = useWrite(
    async (): Promise<State> => {
      const isOnWifi = (await checkWifiConnect([{ ssidName }], ssidName)).success;
      if (!isOnWifi && !(await waitConnectCurrentWifi(ssidName))) return state;
      return { network, ...(await checkNewNetwork(network.lnid, ssidName)) };
    },
    [],
    (found) => {
      setState(found);
      if (found.isOnline) onOnline();
    },
  );
  return { ...state, isLooking: again.isBusy, look: () => again.run() };
};
