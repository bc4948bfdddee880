import { devicesAt, isUp } from '../air';
import { deviceOf, devicesOf, lanOfNetwork, mayWrite, networkOf } from '../cloudWorld';
import { isSmartSwitch } from '../models';
import { type CloudAsk, Refusal, route } from '../routes';
import type { Device, Doc, Network } from '../world';

// Devices at a network's place that belong to no network, or to another one.

const COLLECTION_MS = 2500;
const RESOLUTION_MS = 5000;

const strangersIn = ({ world }: CloudAsk, network: Network) => {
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
const takeOver = (ask: CloudAsk, network: Network, devices: Device[], password: unknown) => {
  const own = devicesOf(ask.world, network)[0];
  for (const device of devices) {
    const known = [password, own?.password, ask.world.factoryPassword].includes(device.password);
    device.documents.takeOver = known ? 'done' : '密码错误';
    if (!known) continue;
    Object.assign(device, {
      networkId: network.lnid,
      networkName: network.name,
      setupSsid: '',
      password: own?.password,
    });
  }
};

const since = (ask: CloudAsk, began: unknown, time: number) => ({
  finish: ask.world.clock.now() - Number(began ?? 0) >= time,
});

route('GET', '/service/api/ovra/conflict/state/:groupId', (ask) => {
  const some = strangersIn(ask, networkOf(ask, ask.params.groupId)).length > 0;
  return { ovraConflictStatus: some ? 'CONFLICT' : 'CONNECT' };
});
route('GET', '/service/api/ovra/conflict/collect/info', (ask) => {
  networkOf(ask, ask.query.group_id).documents.conflictAsked = ask.world.clock.now();
  return {};
});
route('GET', '/service/api/ovra/conflict/collect/progress', (ask) =>
  since(ask, networkOf(ask, ask.query.group_id).documents.conflictAsked, COLLECTION_MS),
);
route('GET', '/service/api/ovra/conflict/detail', (ask) => ({
  list: groups(strangersIn(ask, networkOf(ask, ask.query.group_id))).map(([networkId, devices]) => {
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
route('POST', '/service/api/ovra/conflict/resolve', (ask) => {
  const { groupId, lnid, password } = ask.body;
  const network = mayWrite(ask, networkOf(ask, groupId));
  const devices = strangersIn(ask, network).filter(({ networkId }) => networkId === `${lnid}`);
  if (!devices.length) throw new Refusal(1, '未发现新设备');
  takeOver(ask, network, devices, password);
  network.documents.resolveAsked = ask.world.clock.now();
  return {};
});
route('GET', '/service/api/ovra/conflict/resolve/status', (ask) =>
  since(ask, networkOf(ask, ask.query.group_id).documents.resolveAsked, RESOLUTION_MS),
);

// The same through a smart switch, which uses shorter ids for other networks.
const shortId = (networkId: string) => networkId.slice(0, 8);

const aroundSwitch = (ask: CloudAsk, sn: unknown) => {
  const device = deviceOf(ask, sn);
  const network = ask.world.networks.find(({ lnid }) => lnid === device.networkId);
  if (!network) throw new Refusal(31016, 'The switch belongs to no network');
  return {
    device,
    network,
    switches: strangersIn(ask, network).filter(({ productType }) => isSmartSwitch(productType)),
  };
};

route('GET', '/service/api/loq/neighbor/refresh', (ask) => {
  deviceOf(ask, ask.query.sn).documents.neighbourAsked = ask.world.clock.now();
  return {};
});
route('GET', '/service/api/loq/neighbor/refresh/status', (ask) =>
  since(ask, deviceOf(ask, ask.query.sn).documents.neighbourAsked, COLLECTION_MS),
);
route('GET', '/service/api/loq/conflict/overview', (ask) => {
  const { device, switches } = aroundSwitch(ask, ask.query.sn);
  return {
    conflictOverview: groups(switches).map(([networkId, devices]) => ({
      status: 'WAITING',
      resolveState: 'WAITING',
      networkName: nameOf(networkId, devices),
      simpleLnid: shortId(networkId),
      detailList: devices.map(
        (one): Doc => ({
          status: 'FAIL',
          sn: device.serialNumber,
          neighborSn: one.serialNumber,
          productClass: one.productClass,
          simpleLnid: shortId(networkId),
          result: one.documents.takeOver ?? '',
        }),
      ),
    })),
  };
});
route('POST', '/service/api/loq/conflict/resolve', (ask) => {
  const { sn, simpleLnid, password } = ask.body;
  const { device, network, switches } = aroundSwitch(ask, sn);
  takeOver(
    ask,
    network,
    switches.filter(({ networkId }) => shortId(networkId) === `${simpleLnid}`),
    password,
  );
  device.documents.resolveAsked = ask.world.clock.now();
  return {};
});
route('GET', '/service/api/loq/conflict/resolve/status', (ask) =>
  since(ask, deviceOf(ask, ask.query.sn).documents.resolveAsked, RESOLUTION_MS),
);
