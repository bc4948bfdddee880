import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { putPortsAll } from '#/model/switch/putPortsAll';
import { failed } from '#/services/cloud/cloudCall';
import { callInTenant, withTenant } from '#/services/cloud/tenants';
import { addVlanRequest, delVlanRequest, getVlanMode, setVlanModeRequest } from '#/services/switch/cloud/vlans';
import { loqToken } from '#/services/switch/loq/loqDigest';
import {
  loqAddPortsToVlan,
  loqAddVlan,
  loqDelMultVlan,
  loqGetVlanMode,
  loqSetVlanMode,
} from '#/services/switch/loq/loqVlans';
import { portsOf, type SceneSwitch } from './SceneSwitch';

type Reply = { code?: number; msg?: string };
type Mode = '1' | '0';

/** What is done to one switch, on site or through the cloud. */
type Hand = {
  readMode: () => Promise<Reply & { mode?: string }>;
  setMode: (mode: Mode) => Promise<Reply>;
  addVlan: (vlan: number) => Promise<Reply>;
  setPorts: (native: number, ports: number[], permitted: number[]) => Promise<Reply>;
  removeVlans: (vlans: number[]) => Promise<Reply>;
};

const onSite = (one: SceneSwitch, password: string): Hand => {
  const host = one.localIp ?? '';
  const token = loqToken(one, password);
  return {
    readMode: async () => {
      const { data, ...reply } = await loqGetVlanMode(host, token);
      return { ...reply, mode: data?.mode };
    },
    setMode: (mode) => loqSetVlanMode(host, token, mode),
    addVlan: (vlan) => loqAddVlan(host, token, vlan),
    setPorts: (native, ports, permitted) => loqAddPortsToVlan(host, token, native, ports, permitted),
    removeVlans: (vlans) => loqDelMultVlan(host, token, vlans),
  };
};

const throughCloud = ({ serialNumber: sn }: SceneSwitch, network: NetworkRecord): Hand => ({
  readMode: async () => {
    const { data, ...reply } = await callInTenant(network, () => getVlanMode(sn));
    return { ...reply, mode: data === 'MANAGE' ? '1' : '0' };
  },
  setMode: (mode) =>
    callInTenant(network, () => setVlanModeRequest({ sn, vlanMode: mode === '1' ? 'MANAGE' : 'FOOL' })),
  addVlan: (vlan) => callInTenant(network, () => addVlanRequest(sn, vlan)),
  setPorts: (vlan, ports, permitted) =>
    withTenant(network, () => putPortsAll({ ports, type: 'Trunk', vlan, vlanList: permitted.join(',') }, sn)).catch(
      failed,
    ),
  removeVlans: async (vlans) => {
    for (const vlan of vlans) {
      const reply = await callInTenant(network, () => delVlanRequest(sn, vlan));
      if (reply.code !== 0) return reply;
    }
    return { code: 0 };
  },
});

type SwitchesResult = { code: number; success: boolean; msg: string; data: object };

const text = (key: string) => I18n.t(`sceneConfig.${key}`);

/** Undefined when all went well. */
type Failure = Reply | undefined;

const failure = ({ code, msg }: Reply, words = ''): Failure =>
  code === 0 ? undefined : { code: code ?? -1, msg: words + (msg ?? '') };

const configure = async (one: SceneSwitch, hand: Hand, vlans: number[], portVlans: number[]): Promise<Failure> => {
  const wanted = one.loqVlanMode ?? '0';
  const read = await hand.readMode();
  // What can't be read counts as plug and play, and as a failure in the end.
  const unread: Failure = read.code === 0 ? undefined : { code: -100, msg: text('getVlanModeFail') };
  const mode = (!unread && read.mode) || '0';
  if (mode !== wanted) {
    const refused = failure(await hand.setMode(wanted));
    if (refused) return refused;
  }
  if (wanted === '0') return unread;

  const present = (one.loqVlanList ?? []).map(({ vlanId }) => Number(vlanId));
  let isAdded = true;
  for (const vlan of vlans.filter((id) => id !== 1 && !present.includes(id))) {
    isAdded = (await hand.addVlan(vlan)).code === 0 && isAdded;
  }
  if (!isAdded) return { code: -2, msg: text('addVlanFail') };

  for (const vlan of portVlans) {
    const ports = portsOf(one).filter((port) => Number(port.vlan) === vlan);
    if (!ports.length) continue;
    const numbers = ports.map(({ port }) => port);
    const refused = failure(
      await hand.setPorts(vlan, numbers, vlans),
      I18n.t('sceneConfig.setLOQPortVlanFail', { sn: one.serialNumber }),
    );
    if (refused) return refused;
  }
  const surplus = present.filter((id) => id !== 1 && !vlans.includes(id));
  if (unread || !surplus.length) return unread;
  return failure(await hand.removeVlans(surplus), text('deleteVlanFail'));
};

/**
 * Gives smart switches the VLANs that a scene needs, one switch after another, and ends at the first that fails. `code` is -1
 * when others were left as they were.
 */
export const setMultLoqPortVlan = async (
  switches: SceneSwitch[],
  vlans: number[],
  portVlans: number[],
  network: NetworkRecord,
  fromNimbo = false,
): Promise<SwitchesResult> => {
  for (const [i, one] of switches.entries()) {
    const hand = fromNimbo ? throughCloud(one, network) : onSite(one, network.kestroPassword ?? '');
    const refused = await configure(one, hand, vlans, portVlans);
    if (!refused) continue;
    const { code = -1, msg = '' } = refused;
    return { code: i < switches.length - 1 ? -1 : code, success: false, msg, data: {} };
  }
  return { code: 0, success: true, msg: '', data: {} };
};
