import { useState } from 'react';
import { pickWifi } from '#/components/network/pickWifi';
import { useWrite } from '#/core/changes/useWrite';
import { Urls } from '#/core/constants/Urls';
import { I18n } from '#/core/text/I18n';
import { checkNewNetwork } from '#/model/create/checkNewNetwork';
import { askDevicePassword } from '#/model/onSite/askDevicePassword';
import { deviceAt } from '#/model/onSite/deviceAccess';
import { openWithPassword } from '#/model/onSite/knownPasswords';
import { demandOwnDevice } from '#/model/onSite/ownNetwork';
import { networkStore } from '#/model/store/networkStore';
import { checkWifiConnect } from '#/services/device/phoneWifi';
import type { Created } from '../routes';

type State = Pick<Created, 'network' | 'isConnectNetwork' | 'isRefused' | 'isOnline'>;

/** Asks for the devices' new password, set by another user. Returns false if the user doesn't know it. */
const askForPassword = async (lnid: string, host: string) => {
  const ask = () => askDevicePassword(I18n.t('createNet.needCorrectDevicePwd'));
  const login = await openWithPassword({}, deviceAt(host).open, ask);
  if (!login) return false;
  await demandOwnDevice({ lnid }, host, login.session);
  await networkStore.updateNetwork({ lnid, kestroPassword: login.password, kestroUserToken: login.session });
  return true;
};

/**
 * Returns whether the phone reaches the new network, and whether that is online. `checkAgain` asks the user to join the
 * network's Wi-Fi if the phone isn't on it, and for the devices' password if they have refused the known one. Then it
 * checks again, and runs `onOnline` if the network is online. `mainDeviceUrl`: the devices' address if the phone is
 * elsewhere; its Wi-Fi then doesn't matter.
 */
export const useReached = (
  { network, ssidName, ...created }: Created,
  mainDeviceUrl: string | undefined,
  onOnline: () => void,
) => {
  const { isConnectNetwork, isRefused, isOnline } = created;
  const [state, setState] = useState<State>({ network, isConnectNetwork, isRefused, isOnline });
  const repeatedCheck = useWrite(
    async (): Promise<State> => {
      const isOnWifi = !!mainDeviceUrl || (await checkWifiConnect([{ ssidName }], ssidName)).success;
      if (!isOnWifi && (await pickWifi()) !== ssidName) return state;
      if (state.isRefused && !(await askForPassword(network.lnid, mainDeviceUrl ?? Urls.kestro))) return state;
      return { network, ...(await checkNewNetwork(network.lnid, ssidName, mainDeviceUrl)) };
    },
    [],
    (newState) => {
      setState(newState);
      if (newState.isOnline) onOnline();
    },
  );
  return { ...state, isChecking: repeatedCheck.isBusy, checkAgain: () => repeatedCheck.run() };
};
