import { ensureSuccess, Unanswered } from '#/core/changes/ensureSuccess';
import { isValidIpAddress } from '#/core/helpers/ipv4';
import { I18n } from '#/core/text/I18n';
import { nbGetHostname, nbGetSysinfo, nbRebootDevice } from '#/services/device/bridges/bridgeCare';
import { nbGetNetworkConfig, nbGetRadioConfig } from '#/services/device/bridges/bridgeDocuments';
import { nbGetWdsList, nbGetWdsStatus } from '#/services/device/bridges/bridgeLists';
import { isNamedBridge } from '#/services/device/bridges/bridgeRecords';
import type { SystemInfo } from '#/services/device/systemInfo';
import type { BridgeDevice } from './BridgeProject';
import { nbDbGetDevice, nbDbUpdateDevice } from './nbDb';
import type { Ask } from './olderBridge';

/** Another bridge that it is linked with. */
export type Peer = { mac: string; role: string; deviceAliasName?: string; rxrate?: string; rssi?: string };

/** What a bridge is called: as its place, or until it has one, by its model and the end of its MAC. */
export const bridgeName = ({ deviceAliasName: hostname, deviceType = '', mac }: Partial<BridgeDevice>): string =>
  isNamedBridge({ hostname }) ? `${hostname}` : `${deviceType} ${mac?.replaceAll(':', '').slice(-4) ?? ''}`.trim();

const ends: Record<string, string> = { AP: 'videoSide', CPE: 'cameraEnd' };

/** At which end of the link a bridge stands. */
export const endName = (role = ''): string => {
  const end = ends[role.toUpperCase()];
  return end ? `${I18n.t(`netBridgeMng.${end}`)} (${role})` : role;
};

/** One that gets its address by DHCP has a text in its place. */
export const shownAddress = ({ ip }: Pick<BridgeDevice, 'ip'>): string =>
  isValidIpAddress(ip) ? ip : I18n.t('netBridgeMng.dyIP');

/** Asks a bridge how it is, and keeps the answers in its record. */
export const readBridge = async (ask: Ask, mac: string): Promise<{ peers: Peer[]; sysinfo: SystemInfo }> => {
  const [name, links, sysinfo, status, network, radio] = await ask((weburl, sid) =>
    Promise.all([
      nbGetHostname(weburl, sid),
      nbGetWdsList(weburl, sid, null, true),
      nbGetSysinfo(weburl, sid, true),
      nbGetWdsStatus(weburl, sid, true),
      nbGetNetworkConfig(weburl, sid, true),
      nbGetRadioConfig(weburl, sid, true),
    ]),
  );
  const [line] = network.wan ?? [];
  const [own] = radio.radioList ?? [];
  nbDbUpdateDevice(null, null, {
    mac,
    // One that was reset has forgotten it.
    ...(isNamedBridge({ hostname: name }) && { deviceAliasName: name.trim() }),
    ...(line && { ip: line.proto === 'dhcp' ? I18n.t('netBridgeMng.dyIP') : line.ipaddr }),
    lock: I18n.t(`${status?.lock}` === 'true' ? 'netBridgeMng.locked' : 'netBridgeMng.unlock'),
    ...(sysinfo.software_version && { softVersion: sysinfo.software_version }),
    ...(sysinfo.hardware_version && { hardVersion: sysinfo.hardware_version }),
    ...(own && { channel: own.channel, band: own.type }),
  });
  const peers: Peer[] = links?.list ?? [];
  return { peers: peers.filter(({ mac: other }) => other && other !== 'NA'), sysinfo };
};

/** A peer is called as this phone knows it, else as it calls itself. */
export const peerName = ({ mac, deviceAliasName: hostname }: Peer): string => {
  const known = nbDbGetDevice(null, null, mac.toUpperCase());
  if (known) return bridgeName(known);
  return isNamedBridge({ hostname }) ? `${hostname}` : mac;
};

/** What is wrong with the name of a place; empty when a bridge may have it. */
export const checkLocation = (name: string): string => {
  if (!name) return I18n.t('netBridgeMng.inputLocation');
  if (!/^[\w\u4E00-\u9FA5@#-]+$/.test(name)) return I18n.t('netBridgeMng.addrTip');
  return name.length > 10 ? I18n.t('netBridgeMng.insLengthTip') : '';
};

/** Its answer may be lost as it goes. One that still answers then has not heard of it. */
export const restartBridge = (ask: Ask): Promise<unknown> =>
  ask(async (weburl, sid) => {
    try {
      await ensureSuccess(nbRebootDevice(weburl, sid, true));
    } catch (error) {
      const isGone = error instanceof Unanswered && !(await nbGetSysinfo(weburl, sid).catch(() => undefined));
      if (!isGone) throw error;
    }
  });
