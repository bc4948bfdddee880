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

/** Returns how long a test may take, in seconds. */
export const timeFor = (ports: unknown[]) => Math.max(ports.length * 5, MIN_SECONDS);

/** Returns how long to wait for a test, in milliseconds: 30 s more, for the results. */
const timeLimitOf = (ports: unknown[]) => (timeFor(ports) + 30) * 1000;

export const canTest = (port: ShownPort) => !isFibre(port) && port.portType !== 'portG' && isSwitchedOn(port);

/**
 * Returns what is shown of the cable on a port: its result, or why it can't be tested. `cables`: the results so far.
 * `isMeasuring`: the test is running.
 */
export const cableOf = (port: ShownPort, cables?: Cables, isMeasuring = false): CableState => {
  if (!canTest(port)) return cableStatus(1, false, isFibre(port) ? 'portG' : port.portType, port.enable);
  const result = cables?.get(port.port);
  const cable = cableStatus(result?.state, isMeasuring);
  return isMeasuring ? cable : { ...cable, statusReleaseText: result?.text || cable.statusReleaseText };
};

/**
 * Has the cloud test the cables on these ports, and returns the results. Throws if the cloud returns no results, or if
 * the user may only look at the network.
 */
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
    timeLimitOf(ports),
    stopFlag,
    (request) => withTenant(network, request),
  );
  if (!success || !data?.length) throw new Error(msg || I18n.t('switch.lineCheckFail'));
  return new Map(data.map(({ port, cableStatus: state = '', statusDesc: text }) => [port, { state, text }]));
};

type TestReply = { code: number; msg?: string; results: { port: number; state: string | number }[] };

/**
 * The first request starts a test at a managed switch. Sent again with the same `uuid`, it returns the results. `lpid`:
 * the numbers of the ports.
 */
type TestRequest = { lpid: number[]; uuid: string };

const askManagedSwitch = (device: SwitchTarget, request: TestRequest) =>
  askSwitch(device, (ip, login) => kestroGetPortCommon(ip, login, 'devSta.get', 'line_detect', request, true));

/** Reads the results of a test from the switch itself. There are none until it has ended. */
const readResults = async (device: SwitchTarget, request: TestRequest): Promise<TestReply> => {
  if (device.isLoq) {
    const { code, msg, data } = await askSwitch(device, getPortCableAll);
    return { code, msg, results: (data ?? []).map(({ port, result: state }) => ({ port: Number(port), state })) };
  }
  const { code, msg, data } = await askManagedSwitch(device, request);
  const rows: { lpid: number; status: string }[] = Array.isArray(data?.data) ? data.data : [];
  return { code, msg, results: rows.map(({ lpid, status: state }) => ({ port: Number(lpid), state })) };
};

/**
 * Starts a test of the cables at the switch itself. If no answer comes, waits until the switch can be reached again,
 * and throws if it can't. Throws if the switch refuses. `pace`: until when to wait, unless the user leaves.
 */
const startOnSite = async (
  device: SwitchTarget,
  ports: ShownPort[],
  request: TestRequest,
  pace: { until: number; stopFlag: StopFlag },
) => {
  const onlyPort = ports.length === 1 ? ports[0]?.port : undefined;
  const starting: Promise<{ code: number }> = device.isLoq
    ? askSwitch(device, (ip, login) => setCable(ip, login, onlyPort))
    : askManagedSwitch(device, request);
  if (await isConfirmed(ensureSuccess(starting))) return;
  // The test cuts links for some seconds at each port, so the answer may get lost.
  const isBack = await poll(
    () => ping(device.item.ip ?? '', 6),
    (answer) => !!answer && answer.lossRate < 100,
    { ...pace, every: 2000, tries: ports.length + 1 },
  );
  if (!isBack) throw new Error(I18n.t('switch.ConfigFailTip'));
};

/** Has the switch itself test the cables on these ports, and returns the results. Throws if none come in time. */
const testOnSite = async (device: SwitchTarget, ports: ShownPort[], stopFlag: StopFlag): Promise<Cables> => {
  const pace = { until: Date.now() + timeLimitOf(ports), stopFlag };
  const request = { lpid: ports.map(({ port }) => port), uuid: `${Date.now()}` };
  await startOnSite(device, ports, request, pace);

  // No test ends sooner.
  await commonDelay(10000);
  let lastReply: TestReply | undefined;
  const isFinal = (reply: TestReply) => {
    lastReply = reply;
    // If the user gives no password, he isn't asked again.
    return (reply.code === 0 && reply.results.length > 0) || reply.code === switchCodes.wrongPassword;
  };
  const finalReply = await poll(() => readResults(device, request), isFinal, { ...pace, every: 5000 });
  if (!finalReply?.results.length)
    throw new Error((lastReply?.code && lastReply.msg) || I18n.t('switch.lineCheckFail'));
  return new Map(finalReply.results.map(({ port, state }) => [port, { state }]));
};

/**
 * Tests the cables on these ports, through the cloud or at the switch itself, and returns the results. Returns
 * undefined if `stopFlag` was set meanwhile, because the screen has closed. Throws if the test fails.
 */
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
