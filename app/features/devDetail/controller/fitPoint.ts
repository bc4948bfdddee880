import { I18n } from '#/core/text/I18n';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { type AcSta, getAcStaListPage } from '#/services/cloud/clients';
import { type FitAp, fetchAcFitApList, fetchOvraappDeviceList } from '#/services/cloud/devices';
import { callInTenant, withTenant } from '#/services/cloud/tenants';

/** An access point as its controller lists it, or as the network's list has taken that over, in a record's own words. */
export const recordOf = (point: FitAp | DeviceRecord): DeviceRecord => {
  const { name, ip, sn, acSn, softVersion } = point as Partial<FitAp> & { softVersion?: string };
  return {
    serialNumber: acSn || sn || '',
    aliasName: name,
    localIp: ip,
    softwareVersion: softVersion,
    ...point,
    // The controller tells no model.
    productClass: ('productClass' in point && point.productClass) || 'AP',
    productType: 'AP',
    commonType: 'AP',
    apMode: 'FIT',
    devMode: 'AP',
  };
};

/** A network has one controller at most. */
const findController = async (network: NetworkRecord): Promise<string> => {
  const query = { page: 1, perPage: 20, productType: 'AC' };
  const { success, msg, deviceList } = await callInTenant(network, () => fetchOvraappDeviceList(network, query));
  const sn = deviceList?.[0]?.serialNumber;
  if (!success || !sn) throw new Error(msg || I18n.t('devDetailIntl.noController'));
  return sn;
};

const PAGE = 300;

const readClients = async (network: NetworkRecord, sn: string): Promise<AcSta[]> => {
  const all: AcSta[] = [];
  for (let page = 1; ; page++) {
    const { code, msg, list = [], totalCount = 0 } = await withTenant(network, () => getAcStaListPage({ sn, page }));
    if (code !== 0) throw new Error(msg);
    all.push(...list);
    if (list.length < PAGE || all.length >= totalCount) return all;
  }
};

/** An access point as its controller knows it now, and who is on it. */
export const readPoint = async (network: NetworkRecord, mac: string) => {
  const sn = await findController(network);
  const { list = [] } = await withTenant(network, () => fetchAcFitApList({ sn, page: 1, apMac: mac }));
  const clients = await readClients(network, sn);
  return {
    point: list.find((point) => point.mac === mac),
    clients: clients.filter(({ apMac }) => apMac === mac),
  };
};
