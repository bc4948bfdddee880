/*
 * Asks the cloud, in the network's tenant, which devices need their password checked, and adds a
 * readable reason to each. A network without a `nimboGroupId` and a failed reply both give an
 * empty list, so an empty result doesn't prove that every password is in order.
 */
import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getGwVerifyList, type UnverifiedDevice } from '#/services/cloud/deviceVerify';
import { callInTenant } from '#/services/cloud/tenants';

const reasons = new Map([
  ['UNVERIFIED', 'deviceVerify.reason1'],
  ['VERIFIED_PWD_ERR', 'deviceVerify.reason2'],
  ['VERIFIED_DEFAULT', 'deviceVerify.reason3'],
  ['VERIFIED_EMPTY', 'deviceVerify.reason4'],
  ['UNVERIFIED_PWD_EMPTY', 'deviceVerify.reason5'],
]);

/** The network's devices whose password needs checking, each with the reason; none when they cannot be read. */
export const getVerifyList = async (network: NetworkRecord): Promise<(UnverifiedDevice & { msg?: string })[]> => {
  const { nimboGroupId } = network;
  if (!nimboGroupId) return [];
  const page = { pageIndex: 1, pageSize: 100 };
  const reply = await callInTenant(network, () => getGwVerifyList(nimboGroupId, page));
  if (!reply.success || !reply.list) return [];
  return reply.list
    .filter(({ productType }) => productType !== 'UNKNOWN')
    .map(({ sn, productClass, productType, status }) => {
      // A status that the map lacks leaves `msg` undefined, but the device stays in the list.
      const reason = reasons.get(status);
      return { sn, productClass, productType, status, msg: reason && I18n.t(reason) };
    });
};
