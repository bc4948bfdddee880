import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { WdsPairDevice } from '#/services/device/bridges/bridgeRecords';

// Ids of networks come as numbers and as texts.

type Bridge = Pick<WdsPairDevice, 'networkId'>;

export const isIn = ({ networkId }: Bridge, lnid: string) => `${networkId}` === lnid;

/** New bridges belong to none. */
export const isWithoutNetwork = ({ networkId }: Bridge) => `${networkId || 0}` === '0';

/** A bridge of another project may be linked to ours. It is not ours to change; new ones are. */
export const isElsewhere = (bridge: Bridge, { lnid }: NetworkRecord) =>
  !isWithoutNetwork(bridge) && !isIn(bridge, lnid);
