/*
 * Returns the ports of a router from rows that stay the same until a client asks for a refresh.
 * The trigger notes the time and drops the rows, the status turns to `SUCCESS` after `REFRESH_MS`,
 * and the next request for the interfaces reads the router anew.
 */
import { lanOf } from '../air';
import { demandOnlineDevice, deviceOf } from '../cloudWorld';
import { interfacesOf, panelOf } from '../device/router';
import { route } from '../routes';
import type { Device, Doc } from '../world';

const REFRESH_MS = 4000;

/** The ports of each router, as the cloud has last read them. */
const collectedPorts = new WeakMap<Device, Doc[]>();

route('POST', '/service/api/router/:sn/trigger', (request) => {
  const device = demandOnlineDevice(request, request.params.sn);
  device.documents.refreshAsked = request.world.clock.now();
  // Otherwise the interfaces route would go on returning the old rows, which it prefers to the
  // router's present state.
  collectedPorts.delete(device);
  return {};
});
route('GET', '/service/api/router/:sn/trigger/status', (request) => {
  const requestedAt = deviceOf(request, request.params.sn).documents.refreshAsked ?? 0;
  return { data: { executeStatus: request.world.clock.now() - requestedAt >= REFRESH_MS ? 'SUCCESS' : 'EXECUTING' } };
});

route('GET', '/service/api/router/:sn/interfaces', (request) => {
  const device = deviceOf(request, request.params.sn);
  const { wan, lan } = interfacesOf(lanOf(request.world, device), device);
  // Ports with the role `WAN` show the first WAN address, and place 0 in another role the first
  // LAN address. Other ports have none.
  const data =
    collectedPorts.get(device) ??
    panelOf(device).map((port) => ({
      port: port.place,
      intfType: 'GigabitEthernet',
      type: port.role,
      linestatus: `${port.up}`,
      speed: port.up ? `${port.speed}` : '',
      ipAddr: port.role === 'WAN' ? (wan[0]?.ip ?? '') : port.place === 0 ? (lan[0]?.ip ?? '') : '',
      alias: `Gi0/${port.place}`,
      dialers: wan.filter(({ name }) => `${name}`.includes('Di')).map(({ name }) => name),
    }));
  collectedPorts.set(device, data);
  return { data };
});
route('GET', '/service/api/router/:sn/subinterfaces', (request) => {
  deviceOf(request, request.params.sn);
  return { data: [] };
});
