import { rateOf } from '../cables';
import { deviceOf } from '../cloudWorld';
import { Refusal, route, type SimulatedCloudRequest } from '../routes';
import { isSwitch, isUplink, mediumOf } from '../site/switches';
import type { Device, Doc } from '../world';

// Ports and front panels of switches and access controllers, for the international edition.

const yes = (is: boolean) => (is ? 'true' : 'false');
const FIBRE = 2;

const isFibre = (device: Device, place: number) => isSwitch(device) && mediumOf(device, place) === FIBRE;

const rowsOf = (device: Device): Doc[] =>
  device.ports.map((port, place) => ({
    name: `GigabitEthernet 0/${place + 1}`,
    alias: `Gi${place + 1}`,
    order: `${place + 1}`,
    mediumType: isFibre(device, place) ? 'Fiber' : 'Copper',
    enable: yes(port.enabled),
    isUplink: yes(isUplink(device, port)),
    status: port.up && port.enabled ? 'Up' : 'Down',
    speed: port.up ? `${rateOf(port)}M` : '',
    poeStatus: port.power ? 'On' : 'Off',
    isBlock: 'FALSE',
  }));

/** Arranges ports in two rows, odd ones above even ones. Up to ten stand in one row. */
const layout = <Place>(places: Place[]) =>
  places.length > 10 ? [places.filter((_, i) => i % 2 === 0), places.filter((_, i) => i % 2)] : [places];

const ofModel = (request: SimulatedCloudRequest, model: string) => {
  const device = request.world.devices.find(({ productClass }) => productClass === model);
  if (!device) throw new Refusal(4004, 'no such model');
  return device;
};

const placesOf = (device: Device) => device.ports.map((_, i) => `${i + 1}${isFibre(device, i) ? 'F' : ''}`);

route('GET', '/switches/:sn/ports', (request) => ({ ports: rowsOf(deviceOf(request, request.params.sn)) }));
route('POST', '/switches/panel', (request) => ({
  pannelInfo: { ports: layout(placesOf(ofModel(request, request.body.model)).map((port) => `Gi${port}`)) },
}));
route('GET', '/devices/panel/:model', (request) => ({
  pannelInfo: {
    ports: layout(placesOf(ofModel(request, `${request.params.model}`)).map((port) => ({ type: 'Gi', port }))),
  },
}));
