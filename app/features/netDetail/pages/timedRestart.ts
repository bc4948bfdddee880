import { readAtMainDevice } from '#/components/network/mainDeviceSession';
import { I18n } from '#/core/text/I18n';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { getMasterInfo } from '#/model/devices/getMasterInfo';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { createMasterDeviceWebTunnel } from '#/services/cloud/webTunnels';
import type { Host, Sid } from '#/services/device/deviceCommand';
import { kestroGetTimedRebootConfig, kestroSetTimedRebootConfig } from '#/services/device/timedReboot';
import { isSamePlan, planOf, type RestartPlan, scheduleOf } from './restartPlan';

type Place = { network: NetworkRecord; fromNimbo: boolean };
type Reply = { success: boolean; msg: string };
type Ask<R> = (host: Host, sid: Sid, isFar: boolean) => Promise<R>;

const nameOf = ({ aliasName, productClass, serialNumber }: DeviceRecord) => aliasName || productClass || serialNumber;

const throughTunnel = async <R extends Reply>(network: NetworkRecord, { serialNumber }: DeviceRecord, ask: Ask<R>) => {
  const { msg, deviceTunnelInfo } = await createMasterDeviceWebTunnel(network, serialNumber);
  const tunnel = deviceTunnelInfo?.webTunnel[0]?.tunnelInfo;
  return tunnel ? ask(tunnel.weburl, tunnel.kestroSid, true) : { success: false as const, msg };
};

/** Every main device that is online answers for itself. */
const atMainDevices = async <R extends Reply>({ network, fromNimbo }: Place, ask: Ask<R>) => {
  if (!fromNimbo) {
    const reply = await readAtMainDevice(network, () => ask(network.mainDeviceUrl, network.kestroUserToken, false));
    return { answers: [{ name: '', reply }], offline: [] };
  }
  const masters = await getMasterInfo(network, true);
  if (!masters.success) throw new Error(masters.msg);
  const online = masters.masterList.filter(({ onlineStatus }) => onlineStatus === 'ON');
  if (!online.length) throw new Error(I18n.t('utils.noOnlineDev'));
  const answers = await Promise.all(
    online.map(async (device) => ({ name: nameOf(device), reply: await throughTunnel(network, device, ask) })),
  );
  return { answers, offline: masters.masterList.filter((device) => !online.includes(device)).map(nameOf) };
};

export type TimedRestart = {
  plan: RestartPlan;
  /** The main devices are set differently; the plan is that of the first. */
  isMixed: boolean;
  /** Main devices that can't be asked or set now. */
  offline: string[];
};

export const readTimedRestart = async (place: Place): Promise<TimedRestart> => {
  const { answers, offline } = await atMainDevices(place, kestroGetTimedRebootConfig);
  const plans = answers.map(({ reply }) => {
    if (!reply.success) throw new Error(reply.msg);
    const { enable, time } = ('data' in reply && reply.data) || {};
    return planOf(enable === '1', time);
  });
  const [plan = planOf(false)] = plans;
  return { plan, isMixed: plans.some((other) => !isSamePlan(plan, other)), offline };
};

/** Fails when one of the main devices has not taken it; the others have by then. */
export const saveTimedRestart = async (place: Place, plan: RestartPlan): Promise<void> => {
  const { answers } = await atMainDevices(place, (host, sid, isFar) =>
    kestroSetTimedRebootConfig(host, sid, scheduleOf(plan), plan.isOn, isFar),
  );
  const refused = answers.filter(({ reply }) => !reply.success);
  const [first] = refused;
  if (!first) return;
  const reason = first.reply.msg;
  if (refused.length === answers.length) throw new Error(reason);
  throw new Error(I18n.t('netInfo.restartPartlySet', { names: refused.map(({ name }) => name).join(', '), reason }));
};
