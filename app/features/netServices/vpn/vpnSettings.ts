import { formBaseline } from '#/core/changes/formBaseline';
import { Constant } from '#/core/constants/Constant';
import type { VpnBaseArgs } from '#/core/helpers/checkVpnBaseArgs';
import { isRepeatIPAddress } from '#/core/helpers/ipv4';
import { I18n } from '#/core/text/I18n';
import { changeAtCloud } from '#/model/cloud/atCloud';
import { sceneProgramKeyList } from '#/model/scene/sceneTables';
import { expectPrograms } from '#/model/scene/smart/initSmartScene';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { baseInfoOf, interfaceOf, isVpnOn, readVpnConfig, type VpnLan, vpnRouterOf } from '#/model/vpn/remoteAccess';
import { setVpnConfig, type VpnConfig } from '#/services/cloud/vpn';
import type { RouterPort } from '#/services/device/kov/portPanel';

const MASK = '255.255.255.0';

/** The networks that the users' addresses must avoid: the site's, and that of another router in front of it. */
export const otherNets = (lans: VpnLan[], lines: RouterPort[]) => [
  ...lans,
  ...lines.map(({ name, ipaddr }) => ({ name, ipAddr: ipaddr, ipMask: MASK })),
];

/** Proposes addresses that nothing else uses, and a name server: the site's own, if it has one. */
export const proposeVpn = (lans: VpnLan[], lines: RouterPort[]): VpnBaseArgs => {
  const [dns] = `${lans.find((lan) => lan.dns)?.dns ?? ''}`.trim().split(' ');
  const nets = otherNets(lans, lines);
  const isFree = (net: string) =>
    !nets.some(({ ipAddr, ipMask }) => isRepeatIPAddress(`${net}.2`, MASK, `${ipAddr}`, `${ipMask}`));
  const net = Array.from({ length: 254 }, (_, index) => `192.168.${index + 1}`).find(isFree);
  const range = net ? { startAddr: `${net}.2`, endAddr: `${net}.254` } : { startAddr: '', endAddr: '' };
  return { ...range, dns: dns || Constant.publicDns(), secretKey: '' };
};

/** The only encryption that the router offers. */
const proposals: Partial<VpnConfig> = {
  ikePolicyEncryption: '3des',
  ikePolicyHash: 'md5',
  ikePolicyGroup: '1',
  transformSet1: 'esp-aes-128 esp-sha-hmac',
  transformSet2: 'esp-3des esp-md5-hmac',
};

/** Converts the settings to the router's fields. */
export const settingsOf = ({ startAddr, endAddr, dns, secretKey }: VpnBaseArgs): Partial<VpnConfig> => ({
  ipLocalPool: `${startAddr} ${endAddr}`,
  tunnelIntfAddr: `${startAddr} ${MASK}`,
  ipcpDns: dns,
  ikePrePassword: secretKey,
});

const changesOf = (firstVpn: VpnBaseArgs, current: VpnBaseArgs): Partial<VpnConfig> => {
  const before = settingsOf(firstVpn);
  const { ipLocalPool, tunnelIntfAddr, ipcpDns, ikePrePassword } = settingsOf(current);
  return {
    // The tunnel's own address lies in the range.
    ...(ipLocalPool !== before.ipLocalPool && ({ ipLocalPool, tunnelIntfAddr } satisfies Partial<VpnConfig>)),
    ...(ipcpDns !== before.ipcpDns && ({ ipcpDns } satisfies Partial<VpnConfig>)),
    ...(ikePrePassword !== before.ikePrePassword && ({ ikePrePassword } satisfies Partial<VpnConfig>)),
  };
};

const hasChanged = (firstVpn: VpnBaseArgs, current: VpnBaseArgs) =>
  Object.keys(changesOf(firstVpn, current)).length > 0;

/** What was written as true may be read as 1. */
const isSame = (current: unknown, given: unknown) =>
  typeof given === 'boolean' ? Number(current) === Number(given) : `${current}` === `${given}`;

const writeVpn = (network: NetworkRecord, config: Partial<VpnConfig>, programme?: string) =>
  changeAtCloud(
    network,
    () => setVpnConfig(network, vpnRouterOf(network).serialNumber, config, programme),
    async () => {
      const current: Record<string, unknown> = await readVpnConfig(network);
      return Object.entries(config).every(([name, value]) => isSame(current[name], value));
    },
  );

/**
 * Writes only what the user has changed; a colleague may have changed the rest. Without a change nothing is written, so that no
 * user loses his connection. `tried`: what the form has sent, perhaps without an answer. `line`: the Internet line whose address
 * the form shows; the VPN moves there if it uses another one.
 */
export const changeVpn = async (
  network: NetworkRecord,
  firstVpn: VpnBaseArgs,
  info: VpnBaseArgs,
  tried: VpnBaseArgs[] = [],
  line?: RouterPort,
) => {
  const current = await readVpnConfig(network);
  const isElsewhere = line && current.ipsecIntfAlais && current.ipsecIntfAlais !== interfaceOf(line);
  const changes = {
    ...changesOf(formBaseline(info, firstVpn, tried), info),
    ...(isElsewhere && ({ ipsecIntfAlais: interfaceOf(line) } satisfies Partial<VpnConfig>)),
  };
  if (!Object.keys(changes).length) return;
  tried.push(info);
  await writeVpn(network, { ...current, ...changes });
};

/** The settings that a form has sent. It is kept as long as the form is open. The router may have any of them. */
export type VpnDraft = { sent?: VpnBaseArgs[] };

/** Switches the VPN on. `firstVpn`: its settings when the form opened, if it was on already. */
export const startVpn = async (
  network: NetworkRecord,
  info: VpnBaseArgs,
  line?: RouterPort,
  firstVpn?: VpnBaseArgs,
  draft: VpnDraft = {},
) => {
  const current = await readVpnConfig(network, true);
  const { sent = [] } = draft;
  draft.sent = sent;
  if (isVpnOn(current)) {
    const there = baseInfoOf(current);
    const isOwn = !!firstVpn || sent.some((vpn) => !hasChanged(there, vpn));
    if (!isOwn && hasChanged(there, info)) throw new Error(I18n.t('vpnConfig.isOnAlready'));
    await changeVpn(network, firstVpn ?? there, info, sent, firstVpn && line);
  } else {
    if (!line) throw new Error(I18n.t('vpnConfig.noLine'));
    sent.push(info);
    const config: Partial<VpnConfig> = { vpdnEnalbe: true, forceIpsec: true, ...settingsOf(info), ...proposals };
    await writeVpn(network, { ...config, ipsecIntfAlais: interfaceOf(line) }, sceneProgramKeyList.longOffice.key);
    expectPrograms(network);
  }
  draft.sent = [info];
};
