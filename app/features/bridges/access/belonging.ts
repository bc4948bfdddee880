import { I18n } from '#/core/text/I18n';
import { demandWriting } from '#/model/share/demandWriting';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { WdsPairDevice } from '#/services/device/bridges/bridgeRecords';
import { networkIdOf } from '#/services/device/deviceNetwork';
import type { BridgeTarget } from './BridgeAccess';

// Ids of networks come as numbers and as texts.

type Bridge = Pick<WdsPairDevice, 'networkId'>;

export const isIn = ({ networkId }: Bridge, lnid: string) => !!lnid && `${networkId}` === lnid;

/** New bridges belong to no network. */
export const isWithoutNetwork = ({ networkId }: Bridge) => `${networkId || 0}` === '0';

/** Returns whether the bridge belongs to another project, so that it can't be changed here. */
export const isElsewhere = (bridge: Bridge, network: NetworkRecord) => {
  const id = networkIdOf(network);
  return !!id && !isWithoutNetwork(bridge) && !isIn(bridge, id);
};

/** Returns why the user can't change a bridge here, or an empty text if he can. */
export const whyFixed = (
  bridge: Pick<WdsPairDevice, 'networkId' | 'networkName'>,
  { network, isReadOnly }: BridgeTarget,
): string => {
  if (isReadOnly) return I18n.t('projectV2.onlyReadSharedProject');
  return isElsewhere(bridge, network) ? I18n.t('netBridgeMng.setElsewhere', { name: bridge.networkName }) : '';
};

/** Throws if the user may only read the network by now. Call it before each change: bridges carry out any command. */
export const demandChange = async ({ network, fromNimbo }: BridgeTarget): Promise<void> => {
  if (fromNimbo) await demandWriting(network);
};
