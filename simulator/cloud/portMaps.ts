import { rateOf } from '../cables';
import { deviceOf } from '../cloudWorld';
import { Refusal, route, type SimulatedCloudRequest } from '../routes';
import { isSwitch, isUplink, mediumOf } from '../site/switches';
import type { Device, Doc } from '../world';

// Ports and front panels of switches and access controllers, for the international edition.

const flagText = (isOn: boolean) => (isOn ? 'true' : 'false');
const FIBRE = 2;

const isFibre = (device: Device, position: number) => isSwitch(device) && mediumOf(device, position) === FIBRE;

const rowsOf = (device: Device): Doc[] =>
  device.ports.map((port, position) => ({
    name: `GigabitEthernet 0/${position + 1}`,
    alias: `Gi${position + 1}`,
    order: `${position + 1}`,
    mediumType: isFibre(device, position) ? 'Fiber' : 'Copper',
    enable: flagText(port.enabled),
    isUplink: flagText(isUplink(device, port)),
    status: port.up && port.enabled ? 'Up' : 'Down',
    speed: port.up ? `${rateOf(port)}M` : '',
    poeStatus: port.power ? 'On' : 'Off',
    isBlock: 'FALSE',
  }));

/** Arranges ports in two rows, odd ones above even ones. Up to ten stand in one row. */
const arrangeInRows = <Place>(ports: Place[]) =>
  ports.length > 10 ? [ports.filter((_, i) => i % 2 === 0), ports.filter((_, i) => i % 2)] : [ports];

const demandDeviceOfModel = (request: SimulatedCloudRequest, model: string) => {
  const device = request.world.devices.find(({ productClass }) => productClass === model);
  if (!device) throw new Refusal(4004, 'no such model');
  return device;
};

const portNumbersOf = (device: Device) => device.ports.map((_, i) => `${i + 1}${isFibre(device, i) ? 'F' : ''}`);

route('GET', '/switches/:sn/ports', (request) => ({ ports: rowsOf(deviceOf(request, request.params.sn)) }));
route('POST', '/switches/panel', (request) => ({
  pannelInfo: {
    ports: arrangeInRows(portNumbersOf(demandDeviceOfModel(request, request.body.model)).map((port) => `Gi${port}`)),
  },
}));
route('GET', '/devices/panel/:model', (request) => ({
  pannelInfo: {
    ports: arrangeInRows(
      portNumbersOf(demandDeviceOfModel(request, `${request.params.model}`)).map((port) => ({ type: 'Gi', port })),
    ),
  },
}));
