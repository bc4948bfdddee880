import { appEvents } from '#/core/events';
import { cacuNetMaskNum } from '#/core/helpers/ipv4';
import { I18n } from '#/core/text/I18n';
import { getSmartSceneVlanInfo, type VlanPool } from '#/services/cloud/smartScene';
import { callInTenant } from '#/services/cloud/tenants';
import { type Job, refuseWith } from './launching';

/** Returns the gateway's pools whose addresses can be managed one by one: of 254 at most, and not television's. */
export const poolsToManage = (pools: VlanPool[]) =>
  pools.flatMap((pool) => {
    const { desc, gwSviIpAddr: gwIpAddr, gwSviMask: mask, dhcpPoolEnable: servesDhcp, vlanId, gwDhcpPoolSn: sn } = pool;
    if (!gwIpAddr || !mask || desc === 'IPTV' || cacuNetMaskNum(mask) < 24) return [];
    const name = `${desc}(${gwIpAddr}/${cacuNetMaskNum(mask)})`;
    const [startIp, endIp] = servesDhcp ? [pool.gwDhcpIpStart, pool.gwDhcpIpEnd] : ['', ''];
    return [{ name, desc, gwIpAddr, mask, startIp, endIp, vlanId, sn, dns: pool.gwDns }];
  });

/** Lets the page ask which pool to open. */
export const gotoIpManageConf: Job = async ({ network }) => {
  const reply = await callInTenant(network, () => getSmartSceneVlanInfo(network.nimboGroupId, true));
  if (!reply.success) throw new Error(reply.msg);
  const poolList = poolsToManage(reply.data ?? []);
  if (!poolList.length) return refuseWith(I18n.t('NetInfoDetail.noPool'));
  const poolNameList = poolList.map(({ name }) => name);
  return () => appEvents.emit('triggerIpRangeList', { poolNameList, poolList, showIpRangeBox: true });
};
