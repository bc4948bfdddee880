import { Urls } from '#/core/constants/Urls';
import { appUtil } from '#/core/helpers/appUtil';
import type { Feedback } from '#/core/telemetry/sysLog';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { failed, type ProxyRequest } from '#/services/cloud/cloudCall';
import { nimboPost, nimboPostIntl } from '#/services/cloud/transport';
import { inGroup } from './inGroup';

/** What guests see before they get into the Wi-Fi. */
export type PortalSettings = { seamless?: number; portalId?: string; zoneId?: string };
type PortalReply = { success: boolean; code?: number; msg?: string; zonePo?: PortalSettings };

const TIMEOUT_MS = 20000;

type PortalRequest = Omit<ProxyRequest, 'timeout'> & { timeoutMs: number };

const callPortalService = (request: Omit<ProxyRequest, 'timeout'>): Promise<Omit<PortalReply, 'success'>> =>
  nimboPost(Urls.nimboPath.proxy, { ...request, timeoutMs: TIMEOUT_MS } satisfies PortalRequest, {}, TIMEOUT_MS);

/** The portal service reads a plus sign as a blank, so those in the name have to be encoded. */
const encodedName = ({ tenantName = '' }: NetworkRecord) =>
  encodeURI(tenantName).replaceAll('+', '%2B').replaceAll('%20', '+');

/** Never fails. */
export const getWirelessPortalInfo = async (network: NetworkRecord, wlanId: number): Promise<PortalReply> => {
  try {
    return await inGroup(network, async (groupId) => {
      const route = Urls.nimboPath.getWiFiPortalInfo(encodedName(network), groupId, wlanId, network.tenantId);
      const { code, msg, zonePo } = await callPortalService({ method: 'GET', route, data: { wlanId, groupId } });
      return { success: code === 0, code, msg, zonePo };
    });
  } catch (error) {
    return failed(error);
  }
};

/** Sends the maker a report about a network whose organisation in the cloud (tenant) is unknown. */
const reportLostTenant = (network: NetworkRecord) => {
  const { staId: phoneMac, nimboAuth } = appUtil._getStaIdAndNimboAuth();
  const content = [
    ['accountName', nimboAuth?.account],
    ['accountId', nimboAuth?.accountId],
    ['accountTenantName', nimboAuth?.tenantName],
    ['accountTenantId', nimboAuth?.tenantId],
    ['networkName', network.networkName],
    ['buildingId', network.nimboGroupId],
    ['networkTenantName', network.tenantName],
    ['networkTenantId', network.tenantId],
    ['timezone', network.timezone],
    ['timeStamp', Date.now()],
    // biome-ignore lint/suspicious/noTemplateCurlyInString: the route with its places left open
    ['next Dov url will not send', Urls.nimboPath.setWiFiPortalInfo('${tenantName}', '${tenantId}')],
    ['topo', JSON.stringify(network.productTypeCountList)],
  ]
    .map(([label, value]) => `${label}: ${value}`)
    .join('; ');
  const account = nimboAuth?.account;
  const body: Feedback = { phoneMac, contact: '', content, imgidList: [], account, source: 'appDovUrlMonitor' };
  nimboPostIntl(Urls.nimboPath.feedback, body).catch(() => {});
};

type PortalPage = PortalSettings & { tenantName: string; groupId: number; wlanId: number; ssid: string };

/**
 * Saves the page on which a Wi-Fi's guests log in. If the network's organisation in the cloud (tenant) is unknown,
 * reports that to the maker and returns undefined. Never throws: the result tells.
 */
export const setWirelessPortalInfo = async (
  network: NetworkRecord,
  wlanId: number,
  ssidName: string,
  { seamless = 2, portalId = '', zoneId = '' }: PortalSettings = {},
): Promise<PortalReply | undefined> => {
  const { tenantId } = network;
  const tenantName = encodedName(network);
  if (!tenantName || tenantId === undefined || tenantId === null) {
    reportLostTenant(network);
    return undefined;
  }
  try {
    return await inGroup(network, async (groupId) => {
      const data: PortalPage = { tenantName, groupId, wlanId, ssid: ssidName.trim(), seamless, portalId, zoneId };
      const route = Urls.nimboPath.setWiFiPortalInfo(tenantName, tenantId);
      const reply = await callPortalService({ method: 'POST', route, data });
      return { ...reply, success: reply.code === 0 };
    });
  } catch (error) {
    return failed(error);
  }
};
