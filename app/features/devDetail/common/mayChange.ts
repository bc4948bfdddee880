import { onNetworkWifi } from '#/components/network/onNetworkWifi';
import { refuse } from '#/components/overlay/refuse';
import { I18n } from '#/core/text/I18n';
import { mayOnlyLook } from '#/model/share/isShared';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { NetworkTarget } from '#/model/store/NetworkTarget';

/** Returns whether the user may change the network through the cloud. If not, tells him. */
export const mayChange = async (network: NetworkRecord): Promise<boolean> =>
  !(await mayOnlyLook(network)) || refuse(I18n.t('common.noPrermission'));

/** Returns whether the user may change the network's devices from here. If not, tells him why. */
export const mayAct = ({ network, fromNimbo }: NetworkTarget): Promise<boolean> =>
  fromNimbo ? mayChange(network) : onNetworkWifi(network);
