/*
 * Describes a device's ports to the application, once with their state and once with whether
 * another device hangs on them. Both answers use the same numbering, so a port has the same type
 * and number in each.
 */
import { demandOnlineDevice, deviceOf } from '../cloudWorld';
import { lineAt } from '../internetLines';
import { route } from '../routes';
import type { Device } from '../world';

/** Returns a gateway's ports. LAN and WAN ports both count from 1. */
const numberedPortsOf = (device: Device) => {
  const counts = { LAN: 0, WAN: 0 };
  return device.ports.map((port) => {
    const line = lineAt(device, port.name);
    const type = line ? 'WAN' : 'LAN';
    // Each type has its own counter, raised before use. Ports in the order LAN, WAN, LAN get "1",
    // "1" and "2".
    return { ...port, alias: line ?? port.name, type, port: `${++counts[type]}` };
  });
};

route('POST', '/service/api/vux/device/intf/info/:sn/trigger', (request) => {
  demandOnlineDevice(request, request.params.sn);
  return {};
});

route('GET', '/service/api/gateway/intf/info/:sn', (request) => ({
  data: numberedPortsOf(deviceOf(request, request.params.sn)).map(({ type, port, alias, up, speed }) => ({
    type,
    port,
    alias,
    status: up ? 'UP' : 'DOWN',
    speed,
  })),
}));

route('GET', '/service/api/smartscene/network/vu/portinfo', (request) => {
  const device = deviceOf(request, request.query.sn);
  // Compares with the port's own name, since `parentPort` holds names, not the numbers counted
  // above.
  const hasDevice = (port: string) =>
    request.world.devices.some(
      (otherDevice) => otherDevice.parentSn === device.serialNumber && otherDevice.parentPort === port,
    );
  return {
    portList: numberedPortsOf(device).map(({ type, port, name }) => ({
      type,
      port,
      linkManagerDevice: hasDevice(name),
    })),
  };
});
