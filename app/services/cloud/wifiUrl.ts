import { Urls } from '#/core/constants/Urls';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { platformName } from '#/platform/phone';
import { commonPost } from '#/services/cloud/transport';

/** Fetches the address by which an iPhone opens its Wi-Fi settings. Other phones need none. */
export const fetchWifiUrl = async (version: string): Promise<{ success: boolean; url?: string }> => {
  if (platformName !== 'ios') return { success: false };
  try {
    const { code, fake = false, url } = await commonPost(Urls.nimbo, Urls.nimboPath.wifiUrl, { version }, {}, 5000);
    if (code === 0 && fake === false && url && typeof url === 'string') {
      store.dispatch(appActions.setWifiUrl(url));
      return { success: true, url };
    }
  } catch (error) {
    console.log('no address of the Wi-Fi settings', error);
  }
  return { success: false };
};
