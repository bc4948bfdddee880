/*
 * Reads the partners of a network and changes or ends their rights. Both changes go through
 * `changeAtCloud` with a check that reads the list afresh, so a lost answer can be settled by what
 * the cloud now says.
 */
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { useRead } from '#/core/useRead';
import { atCloud, changeAtCloud } from '#/model/cloud/atCloud';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { delPrivilege, editPrivilege, getPrivilegeManage, type Manager } from '#/services/cloud/networkSharing';

/** A user with whom the network is shared. Some clouds don't report `privilege`. */
export type Partner = Manager & { privilege?: 'READ' | 'WRITE' };

/**
 * Networks without a group share the key with group 0.
 */
export const partnersKey = ({ nimboGroupId = 0 }: NetworkRecord) => ['networkPartners', nimboGroupId] as const;

const readPartners = async (network: NetworkRecord) => {
  const { managers = [] } = await atCloud(network, getPrivilegeManage);
  return { managers: managers as Partner[] };
};

export const usePartners = (network: NetworkRecord) => useRead(partnersKey(network), () => readPartners(network));

/**
 * Compares the ids as text, so that 1004 and '1004' are the same user.
 */
const find = async (network: NetworkRecord, { userId }: Partner) =>
  (await readPartners(network)).managers.find((manager) => `${manager.userId}` === `${userId}`);

export const changeRight = (network: NetworkRecord, partner: Partner, right: 'READ' | 'WRITE') => {
  trackEvent(eventRecords.evEditShareNetMode, right, { network });
  return changeAtCloud(
    network,
    (groupId) => editPrivilege(groupId, partner.userId, right),
    async () => {
      const current = await find(network, partner);
      // If the cloud doesn't report rights, the change can't be checked.
      if (current && !current.privilege) throw new Error();
      // A partner who is no longer listed gives `undefined` here, so the change counts as not
      // made.
      return current?.privilege === right;
    },
  );
};

export const endShare = (network: NetworkRecord, partner: Partner) => {
  trackEvent(eventRecords.evCancelShareNete, partner.privilege ?? '', { network });
  // Ended means that a fresh list lacks the user. If the list can't be read, the check fails
  // instead of taking him for removed.
  return changeAtCloud(
    network,
    (groupId) => delPrivilege(groupId, partner.userId),
    async () => !(await find(network, partner)),
  );
};
