import { deviceOf, lanOfNetwork, mayWrite, networkOf, onlineDevice } from '../cloudWorld';
import { Refusal, route } from '../routes';
import type { Device, Doc } from '../world';

/** The ports of each kind count from 1. */
const portsOf = (device: Device) => {
  const counts = { LAN: 0, WAN: 0 };
  return device.ports.map((port) => {
    const type = port.name.startsWith('WAN') ? 'WAN' : 'LAN';
    return { ...port, type, port: `${++counts[type]}` };
  });
};

route('POST', '/service/api/vux/device/intf/info/:sn/trigger', (ask) => {
  onlineDevice(ask, ask.params.sn);
  return {};
});

route('GET', '/service/api/gateway/intf/info/:sn', (ask) => ({
  data: portsOf(deviceOf(ask, ask.params.sn)).map(({ type, port, name, up, speed }) => ({
    type,
    port,
    alias: name,
    status: up ? 'UP' : 'DOWN',
    speed,
  })),
}));

route('GET', '/service/api/smartscene/network/vu/portinfo', (ask) => {
  const device = deviceOf(ask, ask.query.sn);
  const hasDevice = (port: string) =>
    ask.world.devices.some((one) => one.parentSn === device.serialNumber && one.parentPort === port);
  return {
    portList: portsOf(device).map(({ type, port, name }) => ({ type, port, linkManagerDevice: hasDevice(name) })),
  };
});

/** A VLAN that a Wi-Fi of the network uses already is taken. */
route('POST', '/service/api/smartscene/network/action/check_allow_vlan_add', (ask) => {
  const network = mayWrite(ask, networkOf(ask, ask.query.group_id));
  const ssids: Doc[] = lanOfNetwork(ask.world, network.lnid)?.documents.wireless?.ssidList ?? [];
  const wanted = [ask.body].flat().map(String);
  const taken = ssids.find(({ vlanId }) => vlanId !== '1' && wanted.includes(`${vlanId}`));
  if (taken) throw new Refusal(37020, `VLAN ${taken.vlanId} is in use`);
  return {};
});
