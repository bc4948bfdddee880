import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getZarEnableSn } from '#/services/cloud/optimisation';
import { callInTenant } from '#/services/cloud/tenants';
import { kestroGetDeviceAbility } from '#/services/device/ability';
import { askMainDevice } from './readZar';

export type ZarSupportInfo = {
  /** Perhaps only for some access points. */
  isSupport: boolean;
  /** The cloud's code if it refused; absent if it could not be asked. */
  code?: number;
  /** Why not, or not all; empty when all access points take part. */
  msg: string;
  hasUpgradeDev?: boolean;
  hasUnsupportDev?: boolean;
};

/** Returns a text with the serial numbers of these devices, or an empty one without any. */
const textNaming = (key: string, devices: { serialNumber: string }[]) =>
  devices.length ? `${I18n.t(key)}\n${devices.map(({ serialNumber }) => serialNumber).join()}` : '';

/**
 * Asks the cloud whether the network can optimise its Wi-Fi by itself. If only some access points can, `msg` names the
 * others. Never throws.
 */
const readFromCloud = async (network: NetworkRecord): Promise<ZarSupportInfo> => {
  const reply = await callInTenant(network, () => getZarEnableSn(network.nimboGroupId));
  const data = reply.success ? reply.data : undefined;
  if (!data?.master) return { isSupport: false, code: reply.code, msg: reply.msg || I18n.t('zarMgr.noSupport') };
  if (data.allApSupport !== false || !data.apDetails) return { isSupport: true, code: 0, msg: '' };
  const oldPoints = data.apDetails.filter(({ versionSupport }) => versionSupport === false);
  const unfitPoints = data.apDetails.filter(({ productSupport }) => productSupport === false);
  const texts = [
    I18n.t('zarMgr.unSupportTip'),
    textNaming('zarMgr.needUpDev', oldPoints),
    textNaming('zarMgr.unSupportDev', unfitPoints),
  ];
  return {
    isSupport: true,
    code: 0,
    hasUpgradeDev: oldPoints.length > 0,
    hasUnsupportDev: unfitPoints.length > 0,
    msg: texts.join('\n'),
  };
};

/** Reads whether the network can optimise its Wi-Fi by itself. Never throws. */
export const zarSupportInfo = async (network: NetworkRecord, fromNimbo: boolean): Promise<ZarSupportInfo> => {
  if (fromNimbo) return readFromCloud(network);
  const { data } = await askMainDevice(network, (sid, host) => kestroGetDeviceAbility(sid, 'kestro', host));
  const isSupport = data?.zar === '1';
  return { isSupport, code: 0, msg: isSupport ? '' : I18n.t('zarMgr.noSupport') };
};
