/*
 * Reads a command-line router's panel and line rates, on site or through the cloud, and brings
 * both into the form that the page draws. Both ways return the same pair, `panel` and `flow`, so
 * `readRouter` converts them alike. The panel is required, while an answer without rates only
 * leaves `rates` undefined.
 */
import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { bitsOf, type Rate } from '#/core/helpers/rates';
import { I18n } from '#/core/text/I18n';
import { inGroup } from '#/model/settings/inGroup';
import { triggerPortAndSwitch } from '#/services/device/kov/cloud';
import { kovShortIntfName } from '#/services/device/kov/interfaces';
import { kovGetInterfaceList, kovGetWanFlowRate, type RouterPort, type WanRate } from '#/services/device/kov/portPanel';
import { atRouter } from '../common/access';
import type { DevicePage } from '../common/devicePage';
import { routerPort, type ShownPort } from './ports';

type RouterState = {
  /** As on the panel, null for a gap. */
  rows: (ShownPort | null)[][];
  poe?: { used: number | string; left: number | string };
  rates?: (Rate & { name: string })[];
};

const readOnSite = async (page: DevicePage) => {
  const { item } = page;
  const { serialNumber, productClass } = item;
  const panel = await ensureSuccess(
    atRouter(page, (localIp, kestroSid) =>
      kovGetInterfaceList(serialNumber, { localIp, kestroSid }, false, productClass),
    ),
  );
  // Not wrapped in `ensureSuccess`, unlike the panel: an answer without data still lets the ports
  // be shown.
  return { panel, flow: await kovGetWanFlowRate(serialNumber, item, false) };
};

const readInCloud = async ({ network, item }: DevicePage, signal: AbortSignal) => {
  const { serialNumber, productClass } = item;
  // Shared with `triggerPortAndSwitch` as an object, so that setting `stop` on abort is seen by
  // the call already running.
  const stopFlag = { stop: false };
  signal.addEventListener('abort', () => {
    stopFlag.stop = true;
  });
  // The cloud's copy may be old, so it reads the router first.
  if (!(await triggerPortAndSwitch(serialNumber, stopFlag, network))) {
    throw new Error(I18n.t('netInfo.getDataFailTryAgain'));
  }
  const panel = await ensureSuccess(kovGetInterfaceList(serialNumber, item, network, productClass));
  return { panel, flow: await inGroup(network, () => kovGetWanFlowRate(serialNumber, item, true)) };
};

/** Returns the name of the port that a line's interface uses, or '' if it isn't known. */
const portNameOf = (name: string, rows: (RouterPort | null)[][]) => {
  // A port with a full name is compared by that alone; the alias, matched against the shortened
  // interface name, counts only for ports without one. Gaps in the panel are null and never match.
  const usesPort = (port: RouterPort | null) =>
    port && (port.fullName ? port.fullName === name : port.alias === kovShortIntfName(name));
  return rows.flat().find(usesPort)?.name?.toUpperCase() ?? '';
};

/**
 * Keeps the order of the rates, because `linesOf` names a line by its position when the port is
 * unknown and the name is ''.
 */
const ratesOf = (rates: WanRate[], rows: (RouterPort | null)[][]) =>
  rates.map(({ name, up, down }) => ({ name: portNameOf(name, rows), up: bitsOf(up), down: bitsOf(down) }));

/** Reads a command-line router's ports and the rates of its Internet lines. */
export const readRouter = async (page: DevicePage, signal: AbortSignal): Promise<RouterState> => {
  const { panel, flow } = await (page.fromNimbo ? readInCloud(page, signal) : readOnSite(page));
  // The defaults cover an answer without these fields: no ports gives empty rows, and missing
  // watts count as 0.
  const { portList = [], isSupportPoe, totalConsumptionPower = 0, totalRemainPower = 0 } = panel;
  return {
    rows: portList.map((row) => row.map((port) => port && routerPort(port))),
    poe: isSupportPoe ? { used: totalConsumptionPower, left: totalRemainPower } : undefined,
    rates: flow.data && ratesOf(flow.data, portList),
  };
};
