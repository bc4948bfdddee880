import { onlineStatus } from './cloudWorld';
import type { Device, Doc, Network, World } from './world';

const QUEUE_MS = 1000;
const RUN_MS = 2000;

/** Logs a change in the network, once for each device. It fails at devices whose document `sceneFault` names it. */
export const logChange = (world: World, network: Network, devices: Device[], name: string, note = name) => {
  network.documents.sceneLog ??= [];
  for (const device of devices) {
    const entry: Doc = {
      id: world.nextId(),
      devSn: device.serialNumber,
      status: 'QUEUE',
      createTime: world.clock.now(),
      execTypeName: name,
      confOverview: `${device.productClass};${note}`,
    };
    network.documents.sceneLog.unshift(entry);
    const finish = () => {
      entry.status = device.documents.sceneFault === name ? 'FAIL' : 'SUCCESS';
      if (entry.status === 'FAIL') {
        device.documents.sceneRefused ??= [];
        device.documents.sceneRefused.push({ name, note, work: () => {} });
      }
    };
    // The end is only set here: on a busy machine, a timer may run before a shorter one.
    world.clock.after(QUEUE_MS, () => {
      const isThere = onlineStatus(world, device) === 'ON';
      entry.status = isThere ? 'RUNNING' : 'OFFLINE';
      if (isThere) world.clock.after(RUN_MS, finish);
    });
  }
};
