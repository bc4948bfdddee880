import { onlineStatus } from './cloudWorld';
import type { Device, Doc, Network, World } from './world';

const STEP_MS = 3000;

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
    world.clock.after(STEP_MS / 3, () => {
      entry.status = onlineStatus(world, device) === 'ON' ? 'RUNNING' : 'OFFLINE';
    });
    world.clock.after(STEP_MS, () => {
      if (entry.status !== 'RUNNING') return;
      entry.status = device.documents.sceneFault === name ? 'FAIL' : 'SUCCESS';
      if (entry.status === 'FAIL') {
        device.documents.sceneRefused ??= [];
        device.documents.sceneRefused.push({ name, note, work: () => {} });
      }
    });
  }
};
