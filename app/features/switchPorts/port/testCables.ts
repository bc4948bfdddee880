import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { isConfirmed } from '#/core/changes/writeAndVerify';
import { poll } from '#/core/helpers/poll';
import { commonDelay, type StopFlag } from '#/core/helpers/time';
import { I18n } from '#/core/text/I18n';
import { demandWriting } from '#/model/share/demandWriting';
import { askSwitch } from '#/model/switch/askSwitch';
import type { ShownPort } from '#/model/switch/panelRows';
import { isSwitchedOn } from '#/model/switch/portState';
import type { SwitchTarget } from '#/model/switch/SwitchTarget';
import { withTenant } from '#/services/cloud/tenants';
import { ping } from '#/services/device/measurement';
import { _setPorCableFromNimbo, type CableState, cableStatus } from '#/services/switch/cloud/cable';
import { getPortCableAll, setCable } from '#/services/switch/loq/loqCables';
import { switchCodes } from '#/services/switch/SwitchPort';
import { kestroGetPortCommon } from '#/services/switch/webApi/switchCommand';
import { isFibre } from './shownPort';

/** The result of a test, by `port`. `text`: the cloud's own explanation. */
export type Cables = Map<number, { state: string | number; text?: string }>;

const MIN_SECONDS = 120;

/** How long a test may take, in seconds. */
export const timeFor = (ports: unknown[]) => Math.max(ports.length * 5, MIN_SECONDS);

/** The same in milliseconds, with 30 s more for the results. */
const limitFor = (ports: unknown[]) => (timeFor(ports) + 30) * 1000;

export const canTest = (port: ShownPort) => !isFibre(port) && port.portType !== 'portG' && isSwitchedOn(port);

export const cableOf = (port: ShownPort, cables?: Cables, measuring = false): CableState => {
  const found = cables?.get(port.port);
  if (!canTest(port)) return cableStatus(1, false, isFibre(port) ? 'portG' : port.portType, port.enable);
  const shown = cableStatus(found?.state, measuring);
  return measuring ? shown : { ...shown, statusReleaseText: found?.text || shown.statusReleaseText };
};

const testInCloud = async (
  { network, item }: SwitchTarget,
  ports: ShownPort[],
  stopFlag: StopFlag,
): Promise<Cables> => {
  // The test cuts links.
  await demandWriting(network);
  const aliases = ports.map(({ alias }) => alias).join(',');
  const { success, msg, data } = await _setPorCableFromNimbo(
    aliases,
    item.serialNumber,
    ports,
    limitFor(ports),
    stopFlag,
    (request) => withTenant(network, request),
  );
  if (!success || !data?.length) throw new Error(msg || I18n.t('switch.lineCheckFail'));
  return new Map(data.map(({ port, cableStatus: state = '', statusDesc: text }) => [port, { state, text }]));
};

type Found = { code: number; msg?: string; list: { port: number; state: string | number }[] };

const testOnSite = async (device: SwitchTarget, ports: ShownPort[], stopFlag: StopFlag): Promise<Cables> => {
  const { isLoq } = device;
  const pace = { until: Date.now() + limitFor(ports), stopFlag };
  // The first request starts the test. Sent again, it returns the results.
  const request = { lpid: ports.map(({ port }) => port), uuid: `${Date.now()}` };
  const detect = () =>
    askSwitch(device, (ip, login) => kestroGetPortCommon(ip, login, 'devSta.get', 'line_detect', request, true));
  const read = async (): Promise<Found> => {
    if (isLoq) {
      const { code, msg, data } = await askSwitch(device, getPortCableAll);
      return { code, msg, list: (data ?? []).map(({ port, result: state }) => ({ port: Number(port), state })) };
    }
    const { code, msg, data } = await detect();
    const rows: { lpid: number; status: string }[] = Array.isArray(data?.data) ? data.data : [];
    return { code, msg, list: rows.map(({ lpid, status: state }) => ({ port: Number(lpid), state })) };
  };

  const only = ports.length === 1 ? ports[0]?.port : undefined;
  const begin = (): Promise<{ code: number }> =>
    isLoq ? askSwitch(device, (ip, login) => setCable(ip, login, only)) : detect();
  if (!(await isConfirmed(ensureSuccess(begin())))) {
    // The test cuts links for some seconds at each port, so the answer may get lost.
    const isThere = await poll(
      () => ping(device.item.ip ?? '', 6),
      (answer) => !!answer && answer.lossRate < 100,
      { ...pace, every: 2000, tries: ports.length + 1 },
    );
    if (!isThere) throw new Error(I18n.t('switch.ConfigFailTip'));
  }

  await commonDelay(10000);
  let last: Found | undefined;
  const isOver = (found: Found) => {
    last = found;
    // If the user gives no password, he isn't asked again.
    return (found.code === 0 && found.list.length > 0) || found.code === switchCodes.wrongPassword;
  };
  const over = await poll(read, isOver, { ...pace, every: 5000 });
  if (!over?.list.length) throw new Error((last?.code && last.msg) || I18n.t('switch.lineCheckFail'));
  return new Map(over.list.map(({ port, state }) => [port, { state }]));
};

/** Tests the cables of ports. Returns undefined if `stopFlag` was set meanwhile. */
export const testCables = async (
  device: SwitchTarget,
  ports: ShownPort[],
  stopFlag: StopFlag,
): Promise<Cables | undefined> => {
  try {
    const cables = await (device.fromNimbo ? testInCloud : testOnSite)(device, ports, stopFlag);
    return stopFlag.stop ? undefined : cables;
  } catch (error) {
    if (stopFlag.stop) return undefined;
    throw error;
  }
};
