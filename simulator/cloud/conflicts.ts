import { devicesAt, isUp } from '../air';
import { deviceOf, devicesOf, lanOfNetwork, mayWrite, networkOf } from '../cloudWorld';
import { isSmartSwitch } from '../models';
import { Refusal, route, type SimulatedCloudRequest } from '../routes';
import type { Device, Doc, Network } from '../world';

// Devices at a network's place that belong to no network, or to another one.

const COLLECTION_MS = 2500;
const RESOLUTION_MS = 5000;

const strangersIn = ({ world }: SimulatedCloudRequest, network: Network) => {
  const lan = lanOfNetwork(world, network.lnid);
  return lan
    ? devicesAt(world, lan.id).filter((device) => device.networkId !== network.lnid && isUp(world, device))
    : [];
};

/** Groups devices by their network. */
const groups = (devices: Device[]) => {
  const found = new Map<string, Device[]>();
  for (const device of devices) found.set(device.networkId, [...(found.get(device.networkId) ?? []), device]);
  return [...found];
};

const nameOf = (networkId: string, devices: Device[]) =>
  networkId === '0' ? '' : (devices[0]?.networkName ?? '未知网络');

/** Moves devices into the network if their password is the given one, the network's or that of the factory. */
const takeOver = (request: SimulatedCloudRequest, network: Network, devices: Device[], password: unknown) => {
  const ownDevice = devicesOf(request.world, network)[0];
  for (const device of devices) {
    const known = [password, ownDevice?.password, request.world.factoryPassword].includes(device.password);
    device.documents.takeOver = known ? 'done' : '密码错误';
    if (!known) continue;
    Object.assign(device, {
      networkId: network.lnid,
      networkName: network.name,
      setupSsid: '',
      password: ownDevice?.password,
    });
  }
};

const since = (request: SimulatedCloudRequest, began: unknown, time: number) => ({
  finish: request.world.clock.now() - Number(began ?? 0) >= time,
});

route('GET', '/service/api/ovra/conflict/state/:groupId', (request) => {
  const some = strangersIn(request, networkOf(request, request.params.groupId)).length > 0;
  return { ovraConflictStatus: some ? 'CONFLICT' : 'CONNECT' };
});
route('GET', '/service/api/ovra/conflict/collect/info', (request) => {
  networkOf(request, request.query.group_id).documents.conflictAsked = request.world.clock.now();
  return {};
});
route('GET', '/service/api/ovra/conflict/collect/progress', (request) =>
  since(request, networkOf(request, request.query.group_id).documents.conflictAsked, COLLECTION_MS),
);
route('GET', '/service/api/ovra/conflict/detail', (request) => ({
  list: groups(strangersIn(request, networkOf(request, request.query.group_id))).map(([networkId, devices]) => {
    const refused = devices.filter(({ documents }) => documents.takeOver === '密码错误');
    return {
      networkId,
      networkName: nameOf(networkId, devices),
      resolveState: refused.length ? 'FAILED' : 'WAITING',
      resolveMsg: '',
      loqResultList: refused.map(({ serialNumber }) => ({ code: '401', sns: [serialNumber], msg: '密码错误' })),
      devices: devices.map(({ productType, serialNumber, mac }) => ({ productType, serialNumber, mac })),
    };
  }),
}));
route('POST', '/service/api/ovra/conflict/resolve', (request) => {
  const { groupId, lnid, password } = request.body;
  const network = mayWrite(request, networkOf(request, groupId));
  const devices = strangersIn(request, network).filter(({ networkId }) => networkId === `${lnid}`);
  if (!devices.length) throw new Refusal(1, '未发现新设备');
  takeOver(request, network, devices, password);
  network.documents.resolveAsked = request.world.clock.now();
  return {};
});
route('GET', '/service/api/ovra/conflict/resolve/status', (request) =>
  since(request, networkOf(request, request.query.group_id).documents.resolveAsked, RESOLUTION_MS),
);

// The same through a smart switch, which uses shorter ids for other networks.
const shortId = (networkId: string) => networkId.slice(0, 8);

const aroundSwitch = (request: SimulatedCloudRequest, sn: unknown) => {
  const device = deviceOf(request, sn);
  const network = request.world.networks.find(({ lnid }) => lnid === device.networkId);
  if (!network) throw new Refusal(31016, 'The switch belongs to no network');
  return {
    device,
    network,
    switches: strangersIn(request, network).filter(({ productType }) => isSmartSwitch(productType)),
  };
};

route('GET', '/service/api/loq/neighbor/refresh', (request) => {
  deviceOf(request, request.query.sn).documents.neighbourAsked = request.world.clock.now();
  return {};
});
route('GET', '/service/api/loq/neighbor/refresh/status', (request) =>
  since(request, deviceOf(request, request.query.sn).documents.neighbourAsked, COLLECTION_MS),
);
route('GET', '/service/api/loq/conflict/overview', (request) => {
  const { device, switches } = aroundSwitch(request, request.query.sn);
  return {
    conflictOverview: groups(switches).map(([networkId, devices]) => ({
      status: 'WAITING',
      resolveState: 'WAITING',
      networkName: nameOf(networkId, devices),
      simpleLnid: shortId(networkId),
      detailList: devices.map(
        (otherDevice): Doc => ({
          status: 'FAIL',
          sn: device.serialNumber,
          neighborSn: otherDevice.serialNumber,
          productClass: otherDevice.productClass,
          simpleLnid: shortId(networkId),
          result: otherDevice.documents.takeOver ?? '',
        }),
      ),
    })),
  };
});
route('POST', '/service/api/loq/conflict/resolve', (request) => {
  const { sn, simpleLnid, password } = request.body;
  const { device, network, switches } = aroundSwitch(request, sn);
  takeOver(
    request,
    network,
    switches.filter(({ networkId }) => shortId(networkId) === `${simpleLnid}`),
    password,
  );
  device.documents.resolveAsked = request.world.clock.now();
  return {};
});
route('GET', '/service/api/loq/conflict/resolve/status', (request) =>
  since(request, deviceOf(request, request.query.sn).documents.resolveAsked, RESOLUTION_MS),
);
