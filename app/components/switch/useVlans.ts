import { rememberScreen } from '#/core/rememberScreen';
import { queryClient, useRead } from '#/core/useRead';
import { switchVlansKey } from '#/model/readKeys';
import { readSwitchVlans, type SwitchVlans } from '#/model/switch/vlans';
import { type SwitchScreenParams, tellIfUnreachable } from './switchPage';

/** The VLANs that a switch has, and whether it manages them. */
export const useVlans = (device: SwitchScreenParams) => {
  const { item, fromNimbo } = device;
  const key = switchVlansKey(item, `${fromNimbo}`);
  return useRead<SwitchVlans>(key, () => {
    const isHere = rememberScreen();
    return readSwitchVlans(device).catch((error) => {
      // Leads away only from a form that can't open: in an open one, the user may have typed something.
      if (isHere() && !queryClient.getQueryData(key)) void tellIfUnreachable(device, error);
      throw error;
    });
  });
};
