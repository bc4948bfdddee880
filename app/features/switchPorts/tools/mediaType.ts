import { askSwitch } from '#/components/switch/askSwitch';
import { Unreached } from '#/components/switch/demand';
import { isGrouped } from '#/components/switch/panel';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import type { ShownPort } from '#/model/switch/panelRows';
import { isSetMediaType } from '#/model/switch/portRules';
import { putPortsAll } from '#/model/switch/putPortsAll';
import { callInTenant, withTenant } from '#/services/cloud/tenants';
import { portMsg } from '#/services/switch/cloud/ports';
import { type SwitchPort, switchCodes } from '#/services/switch/SwitchPort';
import { kestroGetPortCommon, kestroUpdatePortCommon } from '#/services/switch/webApi/switchCommand';
import { contextOf, type SwitchInUse } from './switchInUse';

const COPPER = 1;
const FIBRE = 2;

export const isCopper = ({ media_type_real }: SwitchPort) => media_type_real === COPPER;

/** Why a port can't be converted, alone or together with those chosen; empty when it can. */
export const whyNotConverted = (port: ShownPort, chosen: ShownPort[]): string => {
  const t = I18n.t;
  if (port.media_flag !== 1) return t('switch.notGtModeToggle');
  if (port.uplink) return t('switch.topNotConfig');
  if (isGrouped(port)) return t('switch.aggrPortNotSupport');
  if (chosen.some((one) => one.media_type_real !== port.media_type_real)) return t('switch.batchConfigNotSupport');
  return isSetMediaType(port, t('switch.switchPortEnableMediaTypeTips')).msg;
};

type PhyRow = { lpid: number; description?: string; mtu?: number };

const readRows = async (device: SwitchInUse) => {
  const reply = await askSwitch(device, (ip, login) =>
    kestroGetPortCommon<{ data?: PhyRow[] }>(ip, login, 'devConfig.get', 'port_phy', {}, true),
  );
  return { ...reply, rows: reply.data?.data ?? [] };
};

/** The largest frame that the port takes now, in bytes. */
export const readMtu = async (device: SwitchInUse, { port, alias }: SwitchPort): Promise<{ mtu?: number }> => {
  if (device.fromNimbo) {
    const { success, msg, data } = await callInTenant(device.network, () => portMsg(device.item.serialNumber, alias));
    if (!success) throw new Error(msg);
    return { mtu: data?.mtu };
  }
  const { success, msg, rows } = await readRows(device);
  if (!success) throw new Error(msg);
  return { mtu: rows.find(({ lpid }) => Number(lpid) === port)?.mtu };
};

/** Without `eee` or `mtu` these stay as they are. */
export type Extras = { eee?: 0 | 1; mtu?: number };

/** Has ports take the other medium: all of them use the same one now. */
export const convertPorts = async (device: SwitchInUse, ports: SwitchPort[], { eee, mtu }: Extras) => {
  const { network, item, fromNimbo } = device;
  const medium = ports[0] && isCopper(ports[0]) ? FIBRE : COPPER;
  const more = eee === undefined ? {} : { eee };
  trackEvent(eventRecords.evSetFepValnAll, {}, contextOf(device));

  const write = async () => {
    if (fromNimbo) {
      const mediumType = medium === FIBRE ? 'Fiber' : 'Copper';
      const settings = { ports: ports.map(({ port }) => port), mediumType, ...more } as const;
      return withTenant(network, () => putPortsAll(settings, item.serialNumber, -1));
    }
    // The remark is written along.
    const now = await readRows(device);
    if (!now.success) return now;
    const rows = ports.flatMap(({ port }) => now.rows.find(({ lpid }) => Number(lpid) === port) ?? []);
    if (rows.length < ports.length) return { code: switchCodes.failed, msg: I18n.t('utils.getPortInfoFail') };
    const entries = rows.map(({ lpid, description = '' }) => ({
      lpid,
      description,
      media_type: medium,
      ...more,
      ...(mtu !== undefined && { mtu }),
    }));
    const { ip = '', kestroUserToken = '' } = item;
    return kestroUpdatePortCommon(ip, kestroUserToken, 'devConfig.update', 'port_phy', entries);
  };
  const { code, msg } = await write();
  if (!fromNimbo && code === switchCodes.unreachable) throw new Unreached(msg);
  if (code !== 0) throw new Error(msg || I18n.t('switch.gtConfigFail'));
  trackEvent(eventRecords.evSetLoq, { motion: I18n.t('switch.gtConfig') }, contextOf(device));
};
