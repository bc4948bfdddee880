import { onNetworkWifi } from '#/components/network/onNetworkWifi';
import { refuse } from '#/components/overlay/refuse';
import { rememberScreen } from '#/core/rememberScreen';
import { I18n } from '#/core/text/I18n';
import { mayOnlyLook } from '#/model/share/isShared';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { NetworkTarget } from '#/model/store/NetworkTarget';

/**
 * Returns whether the user may change the network through the cloud. If not, tells him. If he has left the screen
 * before that is known, returns false and tells him nothing. `isHere`: whether he is still there.
 */
export const mayChange = async (network: NetworkRecord, isHere = rememberScreen()): Promise<boolean> => {
  const isLookOnly = await mayOnlyLook(network);
  return isHere() && (!isLookOnly || refuse(I18n.t('common.noPrermission')));
};

/** Like `mayChange`, for the network's devices: on site, the phone has to be on the network's Wi-Fi instead. */
export const mayAct = ({ network, fromNimbo }: NetworkTarget, isHere = rememberScreen()): Promise<boolean> =>
  fromNimbo ? mayChange(network, isHere) : onNetworkWifi(network, isHere);
