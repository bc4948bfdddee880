import { I18n } from '#/core/text/I18n';
import { demandWriting } from '#/model/share/demandWriting';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { WdsPairDevice } from '#/services/device/bridges/bridgeRecords';
import { networkIdOf } from '#/services/device/deviceNetwork';
import type { BridgePlace } from './BridgeAccess';

// Ids of networks come as numbers and as texts.

type Bridge = Pick<WdsPairDevice, 'networkId'>;

export const isIn = ({ networkId }: Bridge, lnid: string) => !!lnid && `${networkId}` === lnid;

/** New bridges belong to none. */
export const isWithoutNetwork = ({ networkId }: Bridge) => `${networkId || 0}` === '0';

/** A bridge of another project may be linked to ours. It is not ours to change; new ones are. */
export const isElsewhere = (bridge: Bridge, network: NetworkRecord) => {
  const id = networkIdOf(network);
  return !!id && !isWithoutNetwork(bridge) && !isIn(bridge, id);
};

/** Why the user can't change a bridge from here; empty when he can. */
export const whyFixed = (
  bridge: Pick<WdsPairDevice, 'networkId' | 'networkName'>,
  { network, isReadOnly }: BridgePlace,
): string => {
  if (isReadOnly) return I18n.t('projectV2.onlyReadSharedProject');
  return isElsewhere(bridge, network) ? I18n.t('netBridgeMng.setElsewhere', { name: bridge.networkName }) : '';
};

/** Goes before each change: over a tunnel bridges do whatever they are told, also by who may only look by now. */
export const demandChange = async ({ network, fromNimbo }: BridgePlace): Promise<void> => {
  if (fromNimbo) await demandWriting(network);
};
