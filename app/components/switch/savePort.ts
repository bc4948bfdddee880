import { callInTenant } from '#/services/cloud/tenants';
import { putPorts } from '#/services/switch/cloud/ports';
import { loqSetPortConfDouble, speedCodeOf } from '#/services/switch/loq/loqPorts';
import type { SwitchPort } from '#/services/switch/SwitchPort';
import { portBaseRow } from '#/services/switch/webApi/portBase';
import { kestroUpdatePortCommon } from '#/services/switch/webApi/switchCommand';
import { demand, demandDone } from './demand';
import { changesOf, formOf, mergeForm, type PortChange, type PortForm } from './portForm';
import { writeVlans } from './portVlans';
import { readPort } from './readPort';
import type { SwitchScreenParams } from './switchPage';

export { Unreached } from './demand';

type Switch = Pick<SwitchScreenParams, 'network' | 'item' | 'fromNimbo' | 'isLoq'>;

const saveInCloud = async ({ network, item }: Switch, { port }: SwitchPort, before: PortForm, after: PortForm) => {
  const changed = changesOf(before, after);
  const settings = {
    ports: [port],
    ...(changed.enable && { enable: `${after.enable}` }),
    ...(changed.poe && { poeAdminStatus: after.poe ? ('On' as const) : ('Off' as const) }),
    ...(changed.rate && { speed: after.speed, duplexMode: after.duplex }),
  };
  demand(await callInTenant(network, () => putPorts(settings, item.serialNumber)));
};

const saveOnSite = async (device: Switch, port: SwitchPort, before: PortForm, after: PortForm) => {
  const now = await readPort(device, port);
  const { ip = '', kestroUserToken: login = '' } = device.item;
  const form = mergeForm(before, after, formOf(now));
  const changed = changesOf(before, after);
  const { speed, duplex: duplexMode, enable } = form;
  const write = async (reply: Promise<{ code?: number; msg?: string }>, ...parts: (keyof PortChange)[]) => {
    const isDone = async () => {
      const left = changesOf(form, formOf(await readPort(device, port)));
      return !parts.some((part) => left[part]);
    };
    await demandDone(await reply, isDone);
  };

  if (changed.poe) {
    const row = { lpid: now.port, poe: Number(form.poe) };
    await write(kestroUpdatePortCommon(ip, login, 'devConfig.update', 'poe_port', [row]), 'poe');
  }
  if (!changed.enable && !changed.rate) return;
  const flow = Number(now.flowCtl) ? 1 : 0;
  const row = portBaseRow({ port: now.port, enable: `${enable}` }, { speed, duplexMode, flowControl: !!flow });
  await write(
    device.isLoq
      ? loqSetPortConfDouble(ip, login, [now.port], enable ? 1 : 0, speedCodeOf(speed, duplexMode), flow)
      : kestroUpdatePortCommon(ip, login, 'devConfig.update', 'port_base', [row]),
    'enable',
    'rate',
  );
};

/** Gives a port the settings that the user changed; all others stay as they are by now. */
export const savePort = async (device: Switch, port: SwitchPort, before: PortForm, after: PortForm) => {
  const { vlan, ...others } = changesOf(before, after);
  if (vlan) await writeVlans(device, [port], (now) => mergeForm(before, after, now));
  if (Object.values(others).some(Boolean))
    await (device.fromNimbo ? saveInCloud : saveOnSite)(device, port, before, after);
};
