import { poll } from '#/core/helpers/poll';
import type { StopFlag } from '#/core/helpers/time';
import { triggerCommonmac, triggerCommonmacStatus } from '#/services/switch/cloud/macs';
import { isruningPort, triggerPort } from '#/services/switch/cloud/poe';
import { isruningPortAll, triggerSwitch } from '#/services/switch/cloud/ports';
import { ofCloud, type SwitchInUse } from './switchInUse';

const PORTS_TIMEOUT_MS = 60_000;
const MACS_TIMEOUT_MS = 10_000;

type Pace = { every: number; limit: number; stopFlag: StopFlag };

/** Waits until something is over. Returns false if it takes longer than `limit` milliseconds. */
const endsInTime = async (isOver: () => Promise<boolean>, { every, limit, stopFlag }: Pace) =>
  !!(await poll(isOver, (isTrue) => isTrue, { every, until: Date.now() + limit, stopFlag }));

/**
 * Has the cloud read the switch's ports and their power, and waits for it. Returns whether that ended in time
 * (`hasEnded`), which also holds if the cloud refuses to read the ports, and whether what it returns afterwards is fresh
 * (`isFresh`). `stopFlag`: is set when the page closes.
 */
export const collectPorts = async (device: SwitchInUse, stopFlag: StopFlag) => {
  const { serialNumber: sn } = device.item;
  const pace = { every: 500, limit: PORTS_TIMEOUT_MS, stopFlag };
  const isOver = (read: typeof isruningPort) => async () => {
    const status = await ofCloud(device, () => read(sn));
    return status.success && !status.data;
  };
  let isRefused = false;
  const readPorts = async () => {
    isRefused = (await ofCloud(device, () => triggerSwitch(sn))).code !== 0;
    return isRefused || endsInTime(isOver(isruningPortAll), pace);
  };
  const readPower = async () =>
    (await ofCloud(device, () => triggerPort(sn, false))).code === 0 && endsInTime(isOver(isruningPort), pace);
  const hasEnded = (await Promise.all([readPorts(), readPower()])).every(Boolean);
  return { hasEnded, isFresh: hasEnded && !isRefused };
};

/**
 * Has the cloud read which MACs are behind which ports, and waits for it. Also ends if that takes too long: then the
 * older data have to do.
 */
export const collectMacs = async (device: SwitchInUse, stopFlag: StopFlag): Promise<void> => {
  const { serialNumber: sn } = device.item;
  const { code } = await ofCloud(device, () => triggerCommonmac(sn));
  if (code !== 0) return;
  const isOver = async () => {
    const status = await ofCloud(device, () => triggerCommonmacStatus(sn));
    return status.success && status.data?.state === 'FINISH';
  };
  await endsInTime(isOver, { every: 1000, limit: MACS_TIMEOUT_MS, stopFlag });
};
