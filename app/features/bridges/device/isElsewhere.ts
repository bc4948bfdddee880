import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { WdsPairDevice } from '#/services/device/bridges/bridgeRecords';

/** A bridge of another project may be linked to ours. It is not ours to change; new ones are. */
export const isElsewhere = ({ networkId }: Pick<WdsPairDevice, 'networkId'>, { lnid }: NetworkRecord) =>
  !['0', lnid].includes(`${networkId ?? 0}`);
