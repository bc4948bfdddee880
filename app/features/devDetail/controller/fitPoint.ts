import { I18n } from '#/core/text/I18n';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { type AcSta, getAcStaListPage } from '#/services/cloud/clients';
import { type DeviceQuery, type FitAp, fetchAcFitApList, fetchOvraappDeviceList } from '#/services/cloud/devices';
import { callInTenant, withTenant } from '#/services/cloud/tenants';

/**
 * Turns an access point, as its controller or the network's list returns it, into a device record, which device pages
 * need.
 */
export const recordOf = (point: FitAp | DeviceRecord): DeviceRecord => {
  const { name, ip, sn, acSn, softVersion } = point as Partial<FitAp> & { softVersion?: string };
  return {
    serialNumber: acSn || sn || '',
    aliasName: name,
    localIp: ip,
    softwareVersion: softVersion,
    ...point,
    // The controller doesn't report the model.
    productClass: ('productClass' in point && point.productClass) || 'AP',
    productType: 'AP',
    commonType: 'AP',
    apMode: 'FIT',
    devMode: 'AP',
  };
};

/** Returns the network's controllers. All are needed: its list of devices has only the access points of the first. */
const findControllers = async (network: NetworkRecord): Promise<string[]> => {
  const query: DeviceQuery = { page: 1, perPage: 20, productType: 'AC' };
  const reply = await callInTenant(network, () => fetchOvraappDeviceList(network, query));
  if (!reply.success || !reply.deviceList?.length) throw new Error(reply.msg || I18n.t('devDetailIntl.noController'));
  return reply.deviceList.map(({ serialNumber }) => serialNumber);
};

const PAGE_SIZE = 300;

/**
 * Reads all clients of a controller, page by page. It only lists those of all its access points together. Throws if a
 * page can't be read.
 */
const readClients = async (network: NetworkRecord, sn: string): Promise<AcSta[]> => {
  const readPage = async (page: number) => {
    const { code, msg, list, totalCount } = await withTenant(network, () => getAcStaListPage({ sn, page }));
    if (code !== 0) throw new Error(msg);
    return { list: list ?? [], totalCount: totalCount ?? 0 };
  };
  const firstPage = await readPage(1);
  const otherPages: ReturnType<typeof readPage>[] = [];
  for (let page = 2; page <= Math.ceil(firstPage.totalCount / PAGE_SIZE); page++) otherPages.push(readPage(page));
  return [firstPage, ...(await Promise.all(otherPages))].flatMap(({ list }) => list);
};

/**
 * Reads an access point by its MAC, and the clients that it has now. Asks `controller`, or without one, each controller
 * of the network until one lists it. Throws if none does.
 */
export const readPoint = async (network: NetworkRecord, mac: string, controller?: string) => {
  for (const sn of controller ? [controller] : await findControllers(network)) {
    const { code, msg, list } = await withTenant(network, () => fetchAcFitApList({ sn, page: 1, apMac: mac }));
    if (code !== 0) throw new Error(msg);
    const point = list?.find((entry) => entry.mac === mac);
    if (!point) continue;
    const clients = (await readClients(network, sn)).filter(({ apMac }) => apMac === mac);
    // A client that roams while the pages are read can be on two of them.
    return { point, clients: [...new Map(clients.map((client) => [client.mac, client])).values()] };
  }
  throw new Error(I18n.t('devDetailIntl.pointNotListed'));
};
