import { mayUseWifi } from '#/components/network/mayUseWifi';
import { refuse } from '#/components/overlay/refuse';
import { navigate } from '#/core/navigation';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { checkWifiConnect } from '#/services/device/phoneWifi';

/** Opens the Internet settings over the router's own Wi-Fi, because the cloud can't reach a router without Internet. */
export const openInternetSettings = async (home: NetworkRecord) => {
  if (!(await mayUseWifi())) return;
  const { success, msg } = await checkWifiConnect(home.ssidList, home.mainSsid);
  return success ? navigate('EditNetAccount', { network: home, fromNimbo: false }) : refuse(msg);
};
