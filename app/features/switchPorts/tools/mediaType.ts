import { ensureSuccess, orSay, sayNothingSent } from '#/core/changes/ensureSuccess';
import { poll } from '#/core/helpers/poll';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { atCloud, changeAtCloud } from '#/model/cloud/atCloud';
import { askSwitch } from '#/model/switch/askSwitch';
import { changeOnSite } from '#/model/switch/atSwitch';
import { portObjChangeToArray, type ShownPort } from '#/model/switch/panelRows';
import { isGrouped } from '#/model/switch/portGroup';
import { isSetMediaType } from '#/model/switch/portRules';
import { putPortsAll } from '#/model/switch/putPortsAll';
import { readCloudPanel } from '#/model/switch/readPorts';
import { isruningPortAll, type PortSettings, portMsg, triggerSwitch } from '#/services/switch/cloud/ports';
import type { SwitchPort } from '#/services/switch/SwitchPort';
import { kestroGetPortCommon, kestroUpdatePortCommon } from '#/services/switch/webApi/switchCommand';
import { contextOf, type SwitchInUse } from './switchContext';

const COPPER = 1;
const FIBRE = 2;

export const isCopper = ({ media_type_real }: SwitchPort) => media_type_real === COPPER;

/** Returns why a port can't be converted together with the chosen ones, or '' if it can. */
export const whyNotConverted = (port: ShownPort, chosenPorts: ShownPort[]): string => {
  const t = I18n.t;
  if (port.media_flag !== 1) return t('switch.notGtModeToggle');
  if (port.uplink) return t('switch.topNotConfig');
  if (isGrouped(port)) return t('switch.aggrPortNotSupport');
  if (chosenPorts.some((otherPort) => otherPort.media_type_real !== port.media_type_real))
    return t('switch.batchConfigNotSupport');
  return isSetMediaType(port, t('switch.switchPortEnableMediaTypeTips')).msg;
};

/** How the switch itself writes a port's medium. */
type PhyRow = { lpid: number; description?: string; mtu?: number; eee?: number; media_type?: number };

/** Reads the media of all ports from the switch itself. */
const readRows = async (device: SwitchInUse): Promise<PhyRow[]> => {
  const read = (ip: string, login: string) =>
    kestroGetPortCommon<{ data?: PhyRow[] }>(ip, login, 'devConfig.get', 'port_phy', {}, true);
  return (await ensureSuccess(askSwitch(device, read))).data?.data ?? [];
};

/** Reads the largest frame that the port takes now, in bytes. */
export const readMtu = async (device: SwitchInUse, { port, alias }: SwitchPort): Promise<{ mtu?: number }> => {
  if (!device.fromNimbo) return { mtu: (await readRows(device)).find(({ lpid }) => Number(lpid) === port)?.mtu };
  const { data } = await atCloud(device.network, () => portMsg(device.item.serialNumber, alias));
  return { mtu: data?.mtu };
};

/** What is changed beside the medium. A missing field stays as it is. */
export type Extras = { eee?: 0 | 1; mtu?: number };

/** Reads the ports through the cloud. Has it collect them first, because it returns them as last collected. */
const readCollected = async ({ network, item }: SwitchInUse): Promise<SwitchPort[]> => {
  const { serialNumber: sn } = item;
  await atCloud(network, () => triggerSwitch(sn));
  const isOver = async () => !(await atCloud(network, () => isruningPortAll(sn))).data;
  await poll(isOver, (isTrue) => isTrue, { every: 1000, tries: 15 });
  const ports = portObjChangeToArray(await readCloudPanel(network, sn));
  if (!ports.length) throw new Error(I18n.t('utils.getPanelInfoFail'));
  return ports;
};

/**
 * Has the cloud switch ports to another medium, copper or fibre. `eee`: whether they save energy; undefined leaves that
 * as it is.
 */
const convertInCloud = async (device: SwitchInUse, ports: SwitchPort[], medium: number, eee?: 0 | 1) => {
  const settings: PortSettings = {
    ports: ports.map(({ port }) => port),
    mediumType: medium === FIBRE ? 'Fiber' : 'Copper',
    eee,
  };
  const isConverted = async () => {
    const currentPorts = await readCollected(device);
    return ports.every(
      ({ port }) => currentPorts.find((otherPort) => otherPort.port === port)?.media_type_real === medium,
    );
  };
  await changeAtCloud(device.network, () => putPortsAll(settings, device.item.serialNumber, -1), isConverted);
};

/**
 * Switches ports to another medium, copper or fibre, at the switch itself. `extras`: other settings to change. `lpid`
 * is a port's number there.
 */
const convertOnSite = async (device: SwitchInUse, ports: SwitchPort[], medium: number, extras: Extras) => {
  const rowsOfPorts = (allRows: PhyRow[]) =>
    ports.flatMap(({ port }) => allRows.find(({ lpid }) => Number(lpid) === port) ?? []);
  const rows = rowsOfPorts(await readRows(device).catch(sayNothingSent));
  if (rows.length < ports.length) throw new Error(I18n.t('utils.getPortInfoFail'));
  // The request has to contain the description.
  const entries = rows.map(({ lpid, description = '' }) => ({ lpid, description, media_type: medium, ...extras }));
  const isConverted = async () =>
    rowsOfPorts(await readRows(device)).every(
      ({ media_type, eee, mtu }) =>
        Number(media_type) === medium &&
        Number(eee) === (extras.eee ?? Number(eee)) &&
        Number(mtu) === (extras.mtu ?? Number(mtu)),
    );
  await changeOnSite(
    device,
    (ip, login) => kestroUpdatePortCommon(ip, login, 'devConfig.update', 'port_phy', entries),
    isConverted,
  );
};

/** Switches ports from copper to fibre, or back. All of them must use the same medium now. Throws if that fails. */
export const convertPorts = async (device: SwitchInUse, ports: SwitchPort[], extras: Extras): Promise<void> => {
  const medium = ports[0] && isCopper(ports[0]) ? FIBRE : COPPER;
  trackEvent(eventRecords.evSetFepValnAll, {}, contextOf(device));
  const converting = device.fromNimbo
    ? convertInCloud(device, ports, medium, extras.eee)
    : convertOnSite(device, ports, medium, extras);
  await converting.catch(orSay('switch.gtConfigFail'));
  trackEvent(eventRecords.evSetLoq, { motion: I18n.t('switch.gtConfig') }, contextOf(device));
};
