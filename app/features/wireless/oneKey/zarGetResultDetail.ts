import { formatMac } from '#/core/helpers/mac';
import { I18n } from '#/core/text/I18n';
import type { DeviceListQuery } from '#/model/devices/DeviceListQuery';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { getDevicesList } from '#/model/devices/getDevicesList';
import { readAtMainDevice } from '#/model/onSite/mainDeviceSession';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getZarLastResult } from '#/services/cloud/optimisation';
import { callInTenant } from '#/services/cloud/tenants';
import type { DeviceData } from '#/services/device/deviceCommand';
import { readAtDevice, readInCloud } from './readZar';
import { type LastRun, lastRunAtDevice, lastRunInCloud } from './zarStatus';

type Setting = { name: string; old: string | number; new: string | number };
export type RadioChange = { radioId: string; changeList: Setting[] };
export type ChangedPoint = {
  mac: string;
  sn: string;
  aliasName: string;
  productClass: string;
  rlst: RadioChange[];
};

type DetailRecord = { code: number; msg: string; data?: LastRun & { apList: ChangedPoint[] } };

/** The fields with a radio's settings before and after a run. The first is also its text's key. */
const settingFields = [
  ['co', 'cc'],
  ['bo', 'bc'],
  ['po', 'pc'],
  ['mo', 'mc'],
  ['iso', 'isc'],
  ['iao', 'iac'],
  ['so', 'sc'],
] as const;

const radioChangeOf = (radioId: unknown, row: DeviceData): RadioChange => ({
  radioId: `${radioId ?? ''}`,
  changeList: settingFields
    // 0, as a number or a text, means that the radio doesn't have the setting.
    .filter(([before]) => row[before] && row[before] !== '0')
    .map(([before, after]) => ({ name: I18n.t(`zarMgr.${before}`), old: row[before], new: row[after] ?? '' })),
});

/**
 * Returns an access point with what a run changed. `reported`: how the run names it, which counts without its `device`.
 */
const changedPointOf = (
  device: DeviceRecord | undefined,
  reported: { mac?: string; sn?: string },
  rlst: RadioChange[],
): ChangedPoint => ({
  mac: device?.mac ?? reported.mac ?? '',
  sn: device?.serialNumber ?? reported.sn ?? '',
  aliasName: device?.aliasName ?? '',
  productClass: device?.productClass ?? '',
  rlst,
});

const comparableMac = (mac = '') => formatMac(mac).toUpperCase();

const readFromDevice = async (network: NetworkRecord, devices: DeviceRecord[]): Promise<DetailRecord> => {
  const lastRun = await readAtDevice(network, 'aplist');
  if (!lastRun) return { code: -1, msg: I18n.t('zarMgr.getResultFail') };
  const devicesByMac = new Map(devices.map((device) => [comparableMac(device.mac), device]));
  // Devices may send a single entry without a list.
  const listOf = (entries?: DeviceData): DeviceData[] => [entries ?? []].flat();
  const apList = listOf(lastRun.ap_list).map(({ mac, rlst }) => {
    const radios = listOf(rlst).map((radio) => radioChangeOf(radio.id, radio));
    return changedPointOf(devicesByMac.get(comparableMac(mac)), { mac }, radios);
  });
  return { code: 0, msg: '', data: { ...lastRunAtDevice(lastRun), apList } };
};

/**
 * Reads from the cloud what the last optimisation of the Wi-Fi has changed at each access point. `devices` add the
 * names. Never throws: `code` is 0 on success.
 */
const readFromCloud = async (network: NetworkRecord, devices: DeviceRecord[]): Promise<DetailRecord> => {
  const state = await readInCloud(network);
  if (!state.success) return { code: -1, msg: state.msg || I18n.t('zarMgr.getResultFail') };
  const { nimboGroupId, mainDeviceSn = '' } = network;
  const result = await callInTenant(network, () => getZarLastResult(nimboGroupId, mainDeviceSn));
  if (!result.success || !result.data) return { code: -2, msg: result.msg || I18n.t('zarMgr.getResultFail') };

  const rows = result.data;
  const sns = [...new Set(rows.map(({ sn }) => sn))];
  const apList = sns.map((sn) => {
    const device = devices.findLast(({ serialNumber }) => serialNumber === sn);
    const radioRows = rows.filter((row) => row.sn === sn);
    return changedPointOf(
      device,
      { sn },
      radioRows.map((row) => radioChangeOf(row.radioId, row)),
    );
  });
  return { code: 0, msg: '', data: { ...lastRunInCloud(state.data), apList } };
};

/**
 * Reads what the last run changed at each access point. Never throws: `code` is 0, -10 without the devices, -1 without
 * the state of the run, -2 without its result.
 */
export const zarGetResultDetail = async (network: NetworkRecord, fromNimbo: boolean): Promise<DetailRecord> => {
  const query: DeviceListQuery = { page: 1, workRole: 'apLayer', perPage: 1000 };
  const read = () => getDevicesList(network, fromNimbo, query);
  const { success, msg, deviceList } = await (fromNimbo ? read() : readAtMainDevice(network, read));
  if (!success) return { code: -10, msg: msg ?? '' };
  return (fromNimbo ? readFromCloud : readFromDevice)(network, deviceList);
};
