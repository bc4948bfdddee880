import { onlineStatusOf } from './cloudWorld';
import type { Device, Network, World } from './world';

const QUEUE_MS = 1000;
const RUN_MS = 2000;

/** A line in the log of changes that the cloud makes on a network's devices. */
export type LogEntry = {
  id: number;
  devSn: string;
  status: 'QUEUE' | 'RUNNING' | 'OFFLINE' | 'SUCCESS' | 'FAIL';
  createTime: number;
  execTypeName: string;
  confOverview: string;
};

/** A change on a device: the name and note for the log, and the function that carries it out. */
export type Step = { name: string; note: string; work: () => void };

export const logOf = (network: Network): LogEntry[] => {
  network.documents.sceneLog ??= [];
  return network.documents.sceneLog;
};

/** Returns the steps that a device has refused. The user can have them repeated. */
export const refusedStepsOf = (device: Device): Step[] => {
  device.documents.sceneRefused ??= [];
  return device.documents.sceneRefused;
};

/** Adds a waiting change to the network's log and returns its entry. */
export const addToLog = (world: World, network: Network, device: Device, name: string, note: string): LogEntry => {
  const entry: LogEntry = {
    id: world.nextId(),
    devSn: device.serialNumber,
    status: 'QUEUE',
    createTime: world.clock.now(),
    execTypeName: name,
    confOverview: `${device.productClass};${note}`,
  };
  logOf(network).unshift(entry);
  return entry;
};

/**
 * Logs a change that was made already, once for each device: it is shown as waiting, then running, then done. It is
 * shown as failed for devices whose document `sceneFault` names it.
 */
export const logChange = (world: World, network: Network, devices: Device[], name: string, note = name) => {
  for (const device of devices) {
    const entry = addToLog(world, network, device, name, note);
    const finish = () => {
      entry.status = device.documents.sceneFault === name ? 'FAIL' : 'SUCCESS';
      if (entry.status === 'FAIL') refusedStepsOf(device).push({ name, note, work: () => {} });
    };
    // The end is only set here: on a busy machine, a timer may run before a shorter one.
    world.clock.after(QUEUE_MS, () => {
      const isOnline = onlineStatusOf(world, device) === 'ON';
      entry.status = isOnline ? 'RUNNING' : 'OFFLINE';
      if (isOnline) world.clock.after(RUN_MS, finish);
    });
  }
};
