import { Constant } from '#/core/constants/Constant';
import type { VpnBaseArgs } from '#/core/helpers/checkVpnBaseArgs';
import { isRepeatIPAddress } from '#/core/helpers/ipv4';
import { I18n } from '#/core/text/I18n';
import { changeAtCloud } from '#/model/cloud/atCloud';
import { sceneProgramKeyList } from '#/model/scene/sceneTables';
import { markProgramsOutdated } from '#/model/scene/smart/initSmartScene';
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
const encryption: Partial<VpnConfig> = {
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

/** Returns the router's fields that differ between two states of the form. */
const changesOf = (formBefore: VpnBaseArgs, formAfter: VpnBaseArgs): Partial<VpnConfig> => {
  const before = settingsOf(formBefore);
  const { ipLocalPool, tunnelIntfAddr, ipcpDns, ikePrePassword } = settingsOf(formAfter);
  return {
    // The tunnel's own address lies in the range.
    ...(ipLocalPool !== before.ipLocalPool && ({ ipLocalPool, tunnelIntfAddr } satisfies Partial<VpnConfig>)),
    ...(ipcpDns !== before.ipcpDns && ({ ipcpDns } satisfies Partial<VpnConfig>)),
    ...(ikePrePassword !== before.ikePrePassword && ({ ikePrePassword } satisfies Partial<VpnConfig>)),
  };
};

const hasChanged = (formBefore: VpnBaseArgs, formAfter: VpnBaseArgs) =>
  Object.keys(changesOf(formBefore, formAfter)).length > 0;

/** What was written as true may be read as 1. */
const isSame = (current: unknown, written: unknown) =>
  typeof written === 'boolean' ? Number(current) === Number(written) : `${current}` === `${written}`;

/** Writes settings to the router through the cloud. If no answer comes, reads whether the router has them. */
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
 * Changes a VPN's settings from `before`, as the form opened, to `after`. Writes only what the user has changed, since
 * a colleague may have changed the rest; after an earlier try, writes all that differs from `after`. Without a change it
 * writes nothing, so that no VPN user loses his connection. `earlierSave`: notes whether the form has sent settings. The
 * router may have them even without an answer. `line`: the Internet line whose address the form shows. The VPN moves
 * there if it uses another one.
 */
export const changeVpn = async (
  network: NetworkRecord,
  before: VpnBaseArgs,
  after: VpnBaseArgs,
  earlierSave: { isSent?: boolean } = {},
  line?: RouterPort,
) => {
  const current = await readVpnConfig(network);
  const isOnOtherLine = line && current.ipsecIntfAlais && current.ipsecIntfAlais !== interfaceOf(line);
  const changes = {
    ...changesOf(earlierSave.isSent ? baseInfoOf(current) : before, after),
    ...(isOnOtherLine && ({ ipsecIntfAlais: interfaceOf(line) } satisfies Partial<VpnConfig>)),
  };
  if (!Object.keys(changes).length) return;
  earlierSave.isSent = true;
  await writeVpn(network, { ...current, ...changes });
};

/**
 * Switches a router's VPN on. If it is on already, only changes its settings; but throws if another user has switched
 * it on with other settings since the form opened. `firstVpn`: its settings when the form opened, if it was on then.
 */
export const startVpn = async (
  network: NetworkRecord,
  settings: VpnBaseArgs,
  line?: RouterPort,
  firstVpn?: VpnBaseArgs,
  earlierSave: { isSent?: boolean } = {},
) => {
  // `true`: the router may never have had a VPN.
  const current = await readVpnConfig(network, true);
  if (isVpnOn(current)) {
    const currentVpn = baseInfoOf(current);
    const isOwnVpn = !!firstVpn || earlierSave.isSent;
    if (!isOwnVpn && hasChanged(currentVpn, settings)) throw new Error(I18n.t('vpnConfig.isOnAlready'));
    // A VPN that was off when the form opened has been switched on since, so it stays on its Internet line.
    await changeVpn(network, firstVpn ?? currentVpn, settings, earlierSave, firstVpn && line);
  } else {
    if (!line) throw new Error(I18n.t('vpnConfig.noLine'));
    earlierSave.isSent = true;
    const config: Partial<VpnConfig> = { vpdnEnalbe: true, forceIpsec: true, ...settingsOf(settings), ...encryption };
    // The key tells the cloud for which programme this is: remote work.
    await writeVpn(network, { ...config, ipsecIntfAlais: interfaceOf(line) }, sceneProgramKeyList.longOffice.key);
    markProgramsOutdated(network);
  }
};
