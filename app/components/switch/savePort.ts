import { poll } from '#/core/helpers/poll';
import { I18n } from '#/core/text/I18n';
import { getFepPortInfo } from '#/model/switch/fepPanel';
import { getLoqPortInfo } from '#/model/switch/loqPanel';
import { callInTenant } from '#/services/cloud/tenants';
import { type PortSettings, portsConf, putPorts } from '#/services/switch/cloud/ports';
import { loqSetPortConfDouble, speedCodeOf } from '#/services/switch/loq/loqPorts';
import { loqAddPortsToVlan } from '#/services/switch/loq/loqVlans';
import { type SwitchPort, switchCodes } from '#/services/switch/SwitchPort';
import { numExTora, vlansIn } from '#/services/switch/vlanText';
import { portBaseRow } from '#/services/switch/webApi/portBase';
import { kestroUpdatePortCommon } from '#/services/switch/webApi/switchCommand';
import { loqAddPortsToVlanFep } from '#/services/switch/webApi/switchReads';
import { demand } from './demand';

export { Unreached } from './demand';

import { changesOf, formOf, mergeForm, type PortChange, type PortForm } from './portForm';
import type { SwitchScreenParams } from './switchPage';

type Switch = Pick<SwitchScreenParams, 'network' | 'item' | 'fromNimbo' | 'isLoq'>;

const found = <T>(port: T | null | undefined): T => {
  if (!port) throw new Error(I18n.t('switch.portModFail'));
  return port;
};

const saveInCloud = async ({ network, item }: Switch, { port }: SwitchPort, before: PortForm, after: PortForm) => {
  const sn = item.serialNumber;
  const changed = changesOf(before, after);
  const settings: PortSettings = {
    ports: [port],
    ...(changed.enable && { enable: `${after.enable}` }),
    ...(changed.poe && { poeAdminStatus: after.poe ? 'On' : 'Off' }),
    ...(changed.rate && { speed: after.speed, duplexMode: after.duplex }),
  };
  if (changed.vlan) {
    const { data } = demand(await callInTenant(network, () => portsConf(sn, port)));
    const { isTrunk, vlan, permitted } = mergeForm(before, after, formOf(found(data) as Partial<SwitchPort>));
    Object.assign(settings, { type: isTrunk ? 'Trunk' : 'Access', vlan, ...(isTrunk && { vlanList: permitted }) });
  }
  demand(await callInTenant(network, () => putPorts(settings, sn)));
};

/** A trunk carries its native VLAN too. */
const carried = ({ isTrunk, vlan, permitted }: PortForm) =>
  isTrunk ? [...new Set([...vlansIn(permitted), vlan])].sort((a, b) => a - b) : [];

/** How long a switch may be silent when the phone's own way leads over the port. */
const SILENCE = { every: 2000, tries: 8 };

const saveOnSite = async ({ item, isLoq }: Switch, port: SwitchPort, before: PortForm, after: PortForm) => {
  const { ip = '', kestroUserToken: login = '' } = item;
  const model = `${item.deviceType ?? item.productClass ?? ''}`;
  const read = () =>
    isLoq ? getLoqPortInfo(ip, login, model, port.port) : getFepPortInfo(ip, login, model, port.order);
  const now = found(demand(await read()).data) as SwitchPort;
  const form = mergeForm(before, after, formOf(now));
  const changed = changesOf(before, after);
  const { vlan: vlanId, isTrunk, speed, duplex: duplexMode, enable } = form;
  const vlanIdList = carried(form);

  /** An answer can get lost although the deed is done: then the port itself tells whether these parts were set. */
  const write = async (reply: Promise<{ code?: number; msg?: string }>, ...parts: (keyof PortChange)[]) => {
    const answer = await reply;
    if (answer.code !== switchCodes.unreachable) return demand(answer);
    const seen = await poll(read, ({ code }) => code === 0, SILENCE);
    const left =
      seen?.data && changesOf({ ...form, permitted: numExTora(vlanIdList) }, formOf(seen.data as SwitchPort));
    if (!left) return demand(answer);
    if (parts.some((part) => left[part])) throw new Error(I18n.t('switch.portModFail'));
  };

  if (changed.poe) {
    const row = { lpid: now.port, poe: Number(form.poe) };
    await write(kestroUpdatePortCommon(ip, login, 'devConfig.update', 'poe_port', [row]), 'poe');
  }
  if (changed.vlan) {
    await write(
      isLoq
        ? loqAddPortsToVlan(ip, login, vlanId, [now.port], vlanIdList)
        : loqAddPortsToVlanFep(ip, login, { vlanId, vlanIdList }, [now.port], isTrunk ? 'Trunk' : 'Access'),
      'vlan',
    );
  }
  if (!changed.enable && !changed.rate) return;
  const flow = Number(now.flowCtl) ? 1 : 0;
  const row = portBaseRow({ port: now.port, enable: `${enable}` }, { speed, duplexMode, flowControl: !!flow });
  await write(
    isLoq
      ? loqSetPortConfDouble(ip, login, [now.port], enable ? 1 : 0, speedCodeOf(speed, duplexMode), flow)
      : kestroUpdatePortCommon(ip, login, 'devConfig.update', 'port_base', [row]),
    'enable',
    'rate',
  );
};

/** Gives a port the settings that the user changed; all others stay as they are by now. */
export const savePort = (device: Switch, port: SwitchPort, before: PortForm, after: PortForm) =>
  (device.fromNimbo ? saveInCloud : saveOnSite)(device, port, before, after);
