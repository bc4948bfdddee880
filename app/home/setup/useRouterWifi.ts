import { useState } from 'react';
import { checkWifiConnect } from '#/services/device/phoneWifi';

/**
 * Returns `isOn`, which checks whether the phone is still on the router's Wi-Fi. If it isn't, `isGone` becomes true:
 * the page then has to show `RouterWifiGone`, which leads the user back.
 */
export const useRouterWifi = (ssidName: string) => {
  /** The Wi-Fi that the phone is on instead, or '' if there is none. */
  const [current, setCurrent] = useState<string>();
  return {
    current,
    isGone: current !== undefined,
    /** `otherNames`: names that the Wi-Fi may have got meanwhile. */
    isOn: async (...otherNames: string[]): Promise<boolean> => {
      const names = [ssidName, ...otherNames].map((name) => ({ ssidName: name }));
      const { success, linkSSID } = await checkWifiConnect(names, ssidName);
      setCurrent(success ? undefined : linkSSID);
      return success;
    },
    dismiss: () => setCurrent(undefined),
  };
};
