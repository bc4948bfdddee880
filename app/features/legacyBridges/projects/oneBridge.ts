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
import type { RunAtBridge } from './olderBridge';

/** A bridge that is linked with this one. */
export type Peer = { mac: string; role: string; deviceAliasName?: string; rxrate?: string; rssi?: string };

/** Returns the bridge's name. Without one, returns its model and the end of its MAC. */
export const bridgeName = ({ deviceAliasName: hostname, deviceType = '', mac }: Partial<BridgeDevice>): string =>
  isNamedBridge({ hostname }) ? `${hostname}` : `${deviceType} ${mac?.replaceAll(':', '').slice(-4) ?? ''}`.trim();

const ends: Record<string, string> = { AP: 'videoSide', CPE: 'cameraEnd' };

/** Returns the end of the link at which a bridge stands. */
export const endName = (role = ''): string => {
  const end = ends[role.toUpperCase()];
  return end ? `${I18n.t(`netBridgeMng.${end}`)} (${role})` : role;
};

/** With DHCP, the record has a text in place of the address. */
export const shownAddress = ({ ip }: Pick<BridgeDevice, 'ip'>): string =>
  isValidIpAddress(ip) ? ip : I18n.t('netBridgeMng.dyIP');

/**
 * Reads the state of an older wireless bridge, stores it in the bridge's record, and returns the bridges that are
 * linked with it (`peers`).
 */
export const readBridge = async (
  runAtBridge: RunAtBridge,
  mac: string,
): Promise<{ peers: Peer[]; sysinfo: SystemInfo }> => {
  // `true` gives the bridge more time for its answer.
  const [name, links, sysinfo, status, network, radio] = await runAtBridge((weburl, sid) =>
    Promise.all([
      nbGetHostname(weburl, sid),
      nbGetWdsList(weburl, sid, null, true),
      nbGetSysinfo(weburl, sid, true),
      nbGetWdsStatus(weburl, sid, true),
      nbGetNetworkConfig(weburl, sid, true),
      nbGetRadioConfig(weburl, sid, true),
    ]),
  );
  const [addressConfig] = network.wan ?? [];
  const [mainRadio] = radio.radioList ?? [];
  nbDbUpdateDevice(null, null, {
    mac,
    // A bridge that was reset has lost its name.
    ...(isNamedBridge({ hostname: name }) && ({ deviceAliasName: name.trim() } satisfies Partial<BridgeDevice>)),
    ...(addressConfig &&
      ({
        ip: addressConfig.proto === 'dhcp' ? I18n.t('netBridgeMng.dyIP') : addressConfig.ipaddr,
      } satisfies Partial<BridgeDevice>)),
    lock: I18n.t(`${status?.lock}` === 'true' ? 'netBridgeMng.locked' : 'netBridgeMng.unlock'),
    ...(sysinfo.software_version && ({ softVersion: sysinfo.software_version } satisfies Partial<BridgeDevice>)),
    ...(sysinfo.hardware_version && ({ hardVersion: sysinfo.hardware_version } satisfies Partial<BridgeDevice>)),
    ...(mainRadio && ({ channel: mainRadio.channel, band: mainRadio.type } satisfies Partial<BridgeDevice>)),
  });
  const peers: Peer[] = links?.list ?? [];
  return { peers: peers.filter(({ mac: peerMac }) => peerMac && peerMac !== 'NA'), sysinfo };
};

/** Returns the name that this phone has stored, else the bridge's own. */
export const peerName = ({ mac, deviceAliasName: hostname }: Peer): string => {
  const knownBridge = nbDbGetDevice(null, null, mac.toUpperCase());
  if (knownBridge) return bridgeName(knownBridge);
  return isNamedBridge({ hostname }) ? `${hostname}` : mac;
};

/** Returns what is wrong with the name of a place, or an empty text. */
export const checkLocation = (name: string): string => {
  if (!name) return I18n.t('netBridgeMng.inputLocation');
  if (!/^[\w\u4E00-\u9FA5@#-]+$/.test(name)) return I18n.t('netBridgeMng.addrTip');
  return name.length > 10 ? I18n.t('netBridgeMng.insLengthTip') : '';
};

/** The answer may get lost with the restart. A bridge that still answers then hasn't received the command. */
export const restartBridge = (runAtBridge: RunAtBridge): Promise<unknown> =>
  runAtBridge(async (weburl, sid) => {
    try {
      await ensureSuccess(nbRebootDevice(weburl, sid, true));
    } catch (error) {
      const isRestarting = error instanceof Unanswered && !(await nbGetSysinfo(weburl, sid).catch(() => undefined));
      if (!isRestarting) throw error;
    }
  });
