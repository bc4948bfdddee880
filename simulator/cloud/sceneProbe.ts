import { demandWritableDevice, deviceOf } from '../cloudWorld';
import { route, type SimulatedCloudRequest } from '../routes';
import type { Doc } from '../world';

// Requests that come before a new network is set up as a scene.

route('GET', '/service/api/sceneconfv2/measure/opsid', ({ world }) => ({ data: world.nextId() }));
route('POST', '/service/api/sceneconfv2/measure/ops/finishconf/:id', () => ({}));

/** Adds new managed switches to the network. Only the cloud finds them, by the gateway's ARP list. */
route('POST', '/service/api/sceneconfv2/probe/:sn', (request: SimulatedCloudRequest) => {
  const gateway = deviceOf(request, request.params.sn);
  demandWritableDevice(request, gateway);
  const plainMacOf = (mac: unknown) => `${mac}`.replace(/[^\da-f]/gi, '').toUpperCase();
  const heardMacs = new Set((request.body.arpList ?? []).map(({ hardware }: Doc) => plainMacOf(hardware)));
  const { lanId, networkId, networkName } = gateway;
  for (const device of request.world.devices) {
    if (device.lanId !== lanId || device.productType !== 'SWITCH' || !heardMacs.has(plainMacOf(device.mac))) continue;
    if (device.networkId !== '0') continue;
    device.documents.cwmp = false;
    Object.assign(device, { networkId, networkName });
  }
  return {};
});
