/*
 * Finds running devices at a network's place that have another `networkId`, reports them by
 * network and takes them over. One set of routes works for a network, the other for a smart
 * switch, and both share `foreignDevicesAt` and `takeOverDevices`. Requests to collect or resolve
 * note the time, and the progress routes compare it with the world's clock. The outcome for each
 * device stays in its `takeOver` document, from which the lists of conflicts read it.
 */
import { devicesAt, isUp } from '../air';
import { demandWriting, deviceOf, devicesOf, lanOfNetwork, networkOf } from '../cloudWorld';
import { isSmartSwitch } from '../models';
import { Refusal, route, type SimulatedCloudRequest } from '../routes';
import type { Device, Doc, Network } from '../world';

// Devices at a network's place that belong to no network, or to another one.

const COLLECTION_MS = 2500;
/**
 * Devices are moved at once; this is just how long the status routes report the work as
 * unfinished.
 */
const RESOLUTION_MS = 5000;

/** Returns the running devices at the network's place that belong to no network, or to another one. */
const foreignDevicesAt = ({ world }: SimulatedCloudRequest, network: Network) => {
  const lan = lanOfNetwork(world, network.lnid);
  return lan
    ? devicesAt(world, lan.id).filter((device) => device.networkId !== network.lnid && isUp(world, device))
    : [];
};

/** Groups devices by their network. */
const groupByNetwork = (devices: Device[]) => {
  // A Map keeps the order in which networks are first met. Devices without a network share the
  // group '0'.
  const devicesByNetwork = new Map<string, Device[]>();
  for (const device of devices)
    devicesByNetwork.set(device.networkId, [...(devicesByNetwork.get(device.networkId) ?? []), device]);
  return [...devicesByNetwork];
};

const networkNameOf = (networkId: string, devices: Device[]) =>
  networkId === '0' ? '' : (devices[0]?.networkName ?? '未知网络');

/** Moves devices into the network if their password is the given one, the network's or that of the factory. */
const takeOverDevices = (request: SimulatedCloudRequest, network: Network, devices: Device[], password: unknown) => {
  // Read before the loop, so the password that serves as the network's stays the same while
  // devices are moved.
  const ownDevice = devicesOf(request.world, network)[0];
  for (const device of devices) {
    const isPasswordRight = [password, ownDevice?.password, request.world.factoryPassword].includes(device.password);
    // Noted for each device, so one wrong password doesn't stop the others. The detail route looks
    // for exactly this text, so both must change together.
    device.documents.takeOver = isPasswordRight ? 'done' : '密码错误';
    if (!isPasswordRight) continue;
    // With the new `networkId` the device no longer counts as foreign and drops out of the
    // conflict lists. It also takes on the network's password.
    Object.assign(device, {
      networkId: network.lnid,
      networkName: network.name,
      setupSsid: '',
      password: ownDevice?.password,
    });
  }
};

/** Tells whether something that was requested at `startedAt` has had enough time to finish. */
const progressOf = (request: SimulatedCloudRequest, startedAt: unknown, durationMs: number) => ({
  finish: request.world.clock.now() - Number(startedAt ?? 0) >= durationMs,
});

route('GET', '/service/api/ovra/conflict/state/:groupId', (request) => {
  const hasConflict = foreignDevicesAt(request, networkOf(request, request.params.groupId)).length > 0;
  return { ovraConflictStatus: hasConflict ? 'CONFLICT' : 'CONNECT' };
});
// Only notes the time. The details are worked out afresh on each request and don't wait for the
// collection; asking again restarts the wait.
route('GET', '/service/api/ovra/conflict/collect/info', (request) => {
  networkOf(request, request.query.group_id).documents.conflictAsked = request.world.clock.now();
  return {};
});
// Asked at 10000, it is finished from 12500 on. If it was never asked for, the start counts as 0.
route('GET', '/service/api/ovra/conflict/collect/progress', (request) =>
  progressOf(request, networkOf(request, request.query.group_id).documents.conflictAsked, COLLECTION_MS),
);
route('GET', '/service/api/ovra/conflict/detail', (request) => ({
  list: groupByNetwork(foreignDevicesAt(request, networkOf(request, request.query.group_id))).map(
    ([networkId, devices]) => {
      // One refused device is enough to make its network FAILED. Before any attempt there is no
      // `takeOver` text, so the network is WAITING.
      const refusedDevices = devices.filter(({ documents }) => documents.takeOver === '密码错误');
      return {
        networkId,
        networkName: networkNameOf(networkId, devices),
        resolveState: refusedDevices.length ? 'FAILED' : 'WAITING',
        resolveMsg: '',
        loqResultList: refusedDevices.map(({ serialNumber }) => ({
          code: '401',
          sns: [serialNumber],
          msg: '密码错误',
        })),
        devices: devices.map(({ productType, serialNumber, mac }) => ({ productType, serialNumber, mac })),
      };
    },
  ),
}));
route('POST', '/service/api/ovra/conflict/resolve', (request) => {
  const { groupId, lnid, password } = request.body;
  const network = demandWriting(request, networkOf(request, groupId));
  const devices = foreignDevicesAt(request, network).filter(({ networkId }) => networkId === `${lnid}`);
  // Thrown before the time is noted, so a request that finds no devices doesn't restart the wait.
  if (!devices.length) throw new Refusal(1, '未发现新设备');
  takeOverDevices(request, network, devices, password);
  // Noted even if passwords were wrong: this answer is the same either way, and the failures show
  // in the details.
  network.documents.resolveAsked = request.world.clock.now();
  return {};
});
route('GET', '/service/api/ovra/conflict/resolve/status', (request) =>
  progressOf(request, networkOf(request, request.query.group_id).documents.resolveAsked, RESOLUTION_MS),
);

// The same through a smart switch, which uses shorter ids for other networks.
const shortIdOf = (networkId: string) => networkId.slice(0, 8);

/**
 * Returns the switch with this serial number, its network, and the smart switches beside it that don't belong to the
 * network.
 */
const conflictsOfSwitch = (request: SimulatedCloudRequest, sn: unknown) => {
  const device = deviceOf(request, sn);
  const network = request.world.networks.find(({ lnid }) => lnid === device.networkId);
  if (!network) throw new Refusal(31016, 'The switch belongs to no network');
  // Other kinds of devices are left out here, though the routes for a network list them.
  return {
    device,
    network,
    switches: foreignDevicesAt(request, network).filter(({ productType }) => isSmartSwitch(productType)),
  };
};

route('GET', '/service/api/loq/neighbor/refresh', (request) => {
  // Kept on the switch, not on its network, so each switch has a progress of its own.
  deviceOf(request, request.query.sn).documents.neighbourAsked = request.world.clock.now();
  return {};
});
route('GET', '/service/api/loq/neighbor/refresh/status', (request) =>
  progressOf(request, deviceOf(request, request.query.sn).documents.neighbourAsked, COLLECTION_MS),
);
route('GET', '/service/api/loq/conflict/overview', (request) => {
  const { device, switches } = conflictsOfSwitch(request, request.query.sn);
  // In each row `sn` is the switch that was asked and `neighborSn` the device found beside it.
  // `result` is empty until a takeover has been tried.
  return {
    conflictOverview: groupByNetwork(switches).map(([networkId, devices]) => ({
      status: 'WAITING',
      resolveState: 'WAITING',
      networkName: networkNameOf(networkId, devices),
      simpleLnid: shortIdOf(networkId),
      detailList: devices.map(
        (otherDevice): Doc => ({
          status: 'FAIL',
          sn: device.serialNumber,
          neighborSn: otherDevice.serialNumber,
          productClass: otherDevice.productClass,
          simpleLnid: shortIdOf(networkId),
          result: otherDevice.documents.takeOver ?? '',
        }),
      ),
    })),
  };
});
route('POST', '/service/api/loq/conflict/resolve', (request) => {
  const { sn, simpleLnid, password } = request.body;
  const { device, network, switches } = conflictsOfSwitch(request, sn);
  // The short id is the first eight characters: 1234567890 is matched by 12345678, and '0' stays
  // '0'. If nothing matches, no device is moved, but the time is noted all the same.
  takeOverDevices(
    request,
    network,
    switches.filter(({ networkId }) => shortIdOf(networkId) === `${simpleLnid}`),
    password,
  );
  device.documents.resolveAsked = request.world.clock.now();
  return {};
});
route('GET', '/service/api/loq/conflict/resolve/status', (request) =>
  progressOf(request, deviceOf(request, request.query.sn).documents.resolveAsked, RESOLUTION_MS),
);
