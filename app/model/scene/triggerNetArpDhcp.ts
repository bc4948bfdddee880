import { Urls } from '#/core/constants/Urls';
import { formatDevMac } from '#/core/helpers/mac';
import { poll } from '#/core/helpers/poll';
import { I18n } from '#/core/text/I18n';
import { perpareCommonData } from '#/model/prepare/perpareCommonData';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { failed } from '#/services/cloud/cloudCall';
import { type GatewayTables, triggerTaz } from '#/services/cloud/sceneProbe';
import { callInTenant } from '#/services/cloud/tenants';
import { kestroGetArpList, kestroGetDhcpList } from '#/services/device/addressTables';
import type { NetworkType } from './config/getNetworkType';
import { sceneLogin } from './sceneLogin';

const ATTEMPTS = 10;
const UPLOAD_TRIES = 10;

type Outcome = { success: boolean; msg: string };

const outcomeOf = (key: string, success = false): Outcome => ({ success, msg: I18n.t(`sceneConfig.${key}`) });

/**
 * Reads on site which addresses the gateway has seen or given out, and sends them to the cloud. `sid`: the session at
 * the main device. Never throws: the result tells.
 */
const sendAddresses = async (network: NetworkRecord, gatewaySn: string, sid: string | undefined): Promise<Outcome> => {
  const { mainDeviceUrl } = network;
  const [arp, leases] = await Promise.all([
    kestroGetArpList(sid, mainDeviceUrl),
    kestroGetDhcpList(sid, mainDeviceUrl),
  ]);
  if (!arp.data?.arpList || !leases.data?.List) return outcomeOf('getLocalDataFail');
  const tables: GatewayTables = {
    arpList: arp.data.arpList.map((row): GatewayTables['arpList'][number] => ({
      ...row,
      hardware: formatDevMac(row.hardware),
    })),
    dhcpList: leases.data.List.map(({ ip, mac }) => ({ address: ip, hardware: formatDevMac(mac) })),
  };
  let lastOutcome: Outcome = { success: false, msg: '' };
  const upload = async () => {
    lastOutcome = await callInTenant(network, () => triggerTaz(gatewaySn, tables));
    return lastOutcome;
  };
  await poll(upload, ({ success }) => success, { every: 500, tries: UPLOAD_TRIES });
  return { success: lastOutcome.success, msg: lastOutcome.msg };
};

/**
 * Sends the cloud the addresses that a new network's gateway has seen or given out, so that the cloud can work out how
 * the devices are connected. Signs in at the main device first, unless a router leads the network. `attempt`: how often
 * the gateway has been looked for in vain.
 */
export const triggerNetArpDhcp = async (network: NetworkRecord, type: NetworkType, attempt = 0): Promise<Outcome> => {
  if (attempt > ATTEMPTS) return outcomeOf('timesOutOfRange');
  let sid = network.kestroUserToken;
  if (type === 'ovra') {
    try {
      sid = await sceneLogin(network, network.mainDeviceUrl || Urls.kestro);
    } catch (error) {
      return failed(error);
    }
    if (!sid) return outcomeOf('loginDeviceFail');
  }
  // The gateway isn't known yet. This looks for it, and begins again.
  if (!network.gwLayerDevices) {
    await perpareCommonData(network, false);
    return triggerNetArpDhcp(network, type, attempt + 1);
  }
  const [gateway] = network.gwLayerDevices;
  if (!gateway) return { success: true, msg: '' };
  // Command-line routers send their addresses themselves.
  if (gateway.productClass?.includes('KOV')) return outcomeOf('kovWaitAutoReport', true);
  return sendAddresses(network, gateway.serialNumber, sid);
};
