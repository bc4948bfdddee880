import { rememberScreen } from '#/core/rememberScreen';
import { useRead } from '#/core/useRead';
import { switchVlansKey } from '#/model/readKeys';
import { readSwitchVlans, type SwitchVlans } from '#/model/switch/vlans';
import { type SwitchScreenParams, tellIfUnreachable } from './switchPage';

/** The VLANs that a switch has, and whether it manages them. */
export const useVlans = (device: SwitchScreenParams) => {
  const { item, fromNimbo } = device;
  return useRead<SwitchVlans>(switchVlansKey(item, `${fromNimbo}`), () => {
    const isHere = rememberScreen();
    return readSwitchVlans(device).catch((error) => {
      if (isHere()) void tellIfUnreachable(device, error);
      throw error;
    });
  });
};
