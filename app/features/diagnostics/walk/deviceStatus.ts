import { reasonOf } from '#/core/reasonOf';
import { store } from '#/core/store/store';
import { checkUpdate } from '#/features/upgrade';
import { kestroReLogin } from '#/model/onSite/reLogin';
import { demandWifi } from '#/model/onSite/whyNotOnWifi';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { _kestroDevList } from '#/services/device/deviceLists';
import type { NetDeviceStatus } from './walkTypes';

const getVerifiedUserName = () => {
  const { teamMembers } = store.getState().userCenter;
  return (teamMembers as { teamMember?: { fullName?: string } } | null)?.teamMember?.fullName ?? '';
};

/** Returns the status of the devices before it has been read. */
export const unreadStatus = (): NetDeviceStatus => ({
  upgradeInfo: { status: 'ERROR' },
  aplist: [],
  verifiedUserName: getVerifiedUserName(),
});

export const checkNetUpgrade = (network: NetworkRecord): Promise<NetDeviceStatus['upgradeInfo']> =>
  checkUpdate(network).catch((error) => ({ status: 'ERROR', msg: reasonOf(error) }));

/**
 * Returns the access points that are online, or [] if they can't be read. The password that the phone knows is used;
 * the user isn't asked during the walk.
 */
export const checkNetChannel = async (network: NetworkRecord): Promise<NetDeviceStatus['aplist']> => {
  const read = () => _kestroDevList(network.mainDeviceUrl, network.kestroUserToken, { status: 'ON' });
  const { devices } = await read();
  if (devices) return devices;
  const open = async () => {
    await demandWifi(network);
    return kestroReLogin(network, 1, { stop: false });
  };
  const isOpen = await open().catch(() => undefined);
  return (isOpen && (await read()).devices) || [];
};
