import { sayHalfMade, sayNothingSent } from '#/core/changes/ensureSuccess';
import { changeAtCloud } from '#/model/cloud/atCloud';
import { withSceneSettled } from '#/model/scene/config/waitForDevices';
import { type PortSettings, putPorts } from '#/services/switch/cloud/ports';
import { loqSetPortConfDouble, speedCodeOf } from '#/services/switch/loq/loqPorts';
import type { SwitchPort } from '#/services/switch/SwitchPort';
import { portBaseRow } from '#/services/switch/webApi/portBase';
import { kestroUpdatePortCommon } from '#/services/switch/webApi/switchCommand';
import { changeOnSite } from './atSwitch';
import { changesOf, formOf, mergeForm, type PortChange, type PortForm } from './portForm';
import { writeVlans } from './portVlans';
import { readPort } from './readPort';
import type { SwitchTarget } from './SwitchTarget';

/** Whether these parts of a port are set as they were sent. */
const isSet = async (device: SwitchTarget, port: SwitchPort, sentForm: PortForm, parts: Partial<PortChange>) => {
  const differences = changesOf(sentForm, formOf(await readPort(device, port)));
  return !(Object.keys(parts) as (keyof PortChange)[]).some((part) => parts[part] && differences[part]);
};

const saveInCloud = async (device: SwitchTarget, port: SwitchPort, after: PortForm, change: Partial<PortChange>) => {
  const settings: PortSettings = { ports: [port.port] };
  if (change.enable) settings.enable = after.enable;
  if (change.poe) settings.poeAdminStatus = after.poe ? 'On' : 'Off';
  if (change.rate) {
    settings.speed = after.speed;
    settings.duplexMode = after.duplex;
  }
  const { network, item } = device;
  await changeAtCloud(
    network,
    () => putPorts(settings, item.serialNumber),
    () => isSet(device, port, after, change),
  );
};

/** Turns the power that a port of a managed switch supplies on or off. */
const savePower = (device: SwitchTarget, port: SwitchPort, form: PortForm) => {
  const row = { lpid: port.port, poe: Number(form.poe) };
  return changeOnSite(
    device,
    (ip, login) => kestroUpdatePortCommon(ip, login, 'devConfig.update', 'poe_port', [row]),
    () => isSet(device, port, form, { poe: true }),
  );
};

/**
 * Saves at the switch itself what the user has changed of a port: its power supply, whether it is on, and its speed.
 * The switch takes the last two only together. `before`, `after`: the form as it was opened and as the user left it.
 */
const saveOnSite = async (
  device: SwitchTarget,
  port: SwitchPort,
  before: PortForm,
  after: PortForm,
  change: Partial<PortChange>,
) => {
  const currentPort = await readPort(device, port).catch(sayNothingSent);
  const form = mergeForm(before, after, formOf(currentPort));
  if (change.poe) await savePower(device, currentPort, form);
  if (!change.enable && !change.rate) return;
  const { speed, duplex: duplexMode, enable } = form;
  const flow = Number(currentPort.flowCtl) ? 1 : 0;
  const row = portBaseRow({ port: currentPort.port, enable: `${enable}` }, { speed, duplexMode, flowControl: !!flow });
  await changeOnSite(
    device,
    (ip, login) =>
      device.isLoq
        ? loqSetPortConfDouble(ip, login, [currentPort.port], enable ? 1 : 0, speedCodeOf(speed, duplexMode), flow)
        : kestroUpdatePortCommon(ip, login, 'devConfig.update', 'port_base', [row]),
    () => isSet(device, port, form, { enable: true, rate: true }),
  ).catch(sayHalfMade(!!change.poe));
};

/** Gives a port the settings that the user changed; all others stay as they are by now. */
export const savePort = async (device: SwitchTarget, port: SwitchPort, before: PortForm, after: PortForm) => {
  const { vlan, ...otherChanges } = changesOf(before, after);
  if (vlan) {
    const write = () => writeVlans(device, [port], (currentForm) => mergeForm(before, after, currentForm));
    await withSceneSettled(device.network, device.fromNimbo, write);
  }
  if (!Object.values(otherChanges).some(Boolean)) return;
  const saving = device.fromNimbo
    ? saveInCloud(device, port, after, otherChanges)
    : saveOnSite(device, port, before, after, otherChanges);
  await saving.catch(sayHalfMade(vlan));
};

/** Saves the description of a port, which only the cloud keeps. */
export const describePort = (device: SwitchTarget, port: SwitchPort, description: string): Promise<void> =>
  changeAtCloud(
    device.network,
    () => putPorts({ ports: [port.port], description }, device.item.serialNumber),
    async () => (await readPort(device, port)).description === description,
  );
