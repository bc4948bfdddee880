import { mayUseWifi } from '#/components/network/mayUseWifi';
import { refuse } from '#/components/overlay/refuse';
import { navigate } from '#/core/navigation';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { checkWifiConnect } from '#/services/device/phoneWifi';

/** Opens how the router goes online, over its own Wi-Fi: nobody else reaches one without Internet. */
export const openLineAtHome = async (home: NetworkRecord) => {
  if (!(await mayUseWifi())) return;
  const { success, msg } = await checkWifiConnect(home.ssidList, home.mainSsid);
  return success ? navigate('EditNetAccount', { network: home, fromNimbo: false }) : refuse(msg);
};
