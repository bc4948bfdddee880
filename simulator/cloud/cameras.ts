/*
 * Simulates cameras found on the network and recorders that are signed in to through the gateway.
 * Cameras are ordinary clients of the LAN, while recorders, deletions and start times live in the
 * network's documents. Recognition and sign-in are both a noted start time that later requests
 * compare with the clock. A recorder reports cameras only after the sign-in route was called, its
 * delay has passed and `statusOf` finds it connected.
 */
import { demandWriting, dottedMacOf, lanOfNetwork, networkOf, onlineStatusOf } from '../cloudWorld';
import { Refusal, route, type SimulatedCloudRequest } from '../routes';
import type { Client, Doc, Network, World } from '../world';
import { gatewayOf } from './smartScene';

const clientsAt = (world: World, { lnid }: Network): Client[] => {
  const lan = lanOfNetwork(world, lnid);
  return world.clients.filter(({ lanId }) => lanId === lan?.id);
};

/** Returns the cameras. A deleted one is listed again once it is online. */
const camerasOf = (world: World, network: Network) => {
  // Deleted cameras are remembered in dotted form, so a client's MAC address must be converted
  // before it is compared.
  const deletedMacs: string[] = network.documents.goneCameras ?? [];
  return clientsAt(world, network).filter(
    ({ kind, mac, online }) => kind === 'camera' && (online || !deletedMacs.includes(dottedMacOf(mac))),
  );
};

/**
 * Reads the same aliases that are set for clients, keyed by the dotted MAC address across the
 * whole world.
 */
const aliasOf = ({ documents }: World, mac: string): string => documents.aliases?.[dottedMacOf(mac)] ?? '';

const connectionOf = (world: World, { parentSn, parentPort }: Client) => {
  const ports = world.devices.find(({ serialNumber }) => serialNumber === parentSn)?.ports ?? [];
  // The position of the port at the parent, from 0. It is -1 if the parent is unknown or has no
  // port of that name.
  return { sn: parentSn, port: parentPort, portId: ports.findIndex(({ name }) => name === parentPort) };
};

/** The cameras that the cloud has recognised by their traffic. */
route('GET', '/service/api/itmgt/terminal/ipc', (request) => ({
  list: camerasOf(request.world, networkOf(request, request.query.groupId)).map((camera) => ({
    ipcMac: dottedMacOf(camera.mac),
    ipcName: camera.name,
    ipcAliasName: aliasOf(request.world, camera.mac),
    portStatus: camera.online ? 'Up' : 'Down',
    ...connectionOf(request.world, camera),
  })),
}));

route('DELETE', '/service/api/itmgt/terminal/del_ipc', (request) => {
  const { documents } = networkOf(request, request.query.groupId);
  // Adds to the earlier deletions. The cameras stay among the world's clients and are only hidden
  // while offline. A MAC address that is listed twice does no harm, as the list is only searched.
  documents.goneCameras = [...(documents.goneCameras ?? []), ...`${request.query.macs}`.split(',').map(dottedMacOf)];
  return {};
});

const RECOGNITION_MS = 7000;
const RECOGNISER = '/pyservice/api/recognizer/camera/building';
route('POST', RECOGNISER, (request) => {
  networkOf(request, request.query.group_id).documents.camerasAsked = request.world.clock.now();
  return {};
});
route('GET', RECOGNISER, (request) => {
  const since: number = networkOf(request, request.query.group_id).documents.camerasAsked ?? 0;
  // A refusal means "ask again later". Without a start the time is 0, which counts as ended.
  if (request.world.clock.now() - since < RECOGNITION_MS) throw new Refusal(5, 'The recognition has not ended');
  return {};
});

// Recorders, and the cameras that they report.

const makers = ['Velwick', 'Pinebox', 'Northeye'].map((name) => ({ id: name, name }));
/**
 * The one sign-in that simulated recorders accept, compared exactly in `statusOf`.
 */
const USER = 'admin';
const PASSWORD = 'Network-2026';
const SIGN_IN_MS = 6000;

const recordersOf = ({ documents }: Network): Doc[] => {
  // Creates the list in the documents at the first use, so that callers can push into it and the
  // entry stays.
  documents.recorders ??= [];
  return documents.recorders;
};

const recorderOf = (network: Network, fits: (recorder: Doc) => boolean): Doc => {
  const recorder = recordersOf(network).find(fits);
  if (!recorder) throw new Refusal(5, 'The recorder does not exist');
  return recorder;
};

route('GET', '/service/api/tlview/nvr/nvr_manu', () => ({ list: makers }));
// The password and the time of the last sign-in are taken out of each row. All other stored fields
// are shown.
route('GET', '/service/api/tlview/nvr/list', (request) => ({
  list: recordersOf(networkOf(request, request.query.groupId)).map(({ nvrPwd: _, askedAt: __, ...shown }) => shown),
}));
route('POST', '/service/api/tlview/nvr/add', (request) => {
  const { groupId, ...recorder } = request.body;
  // The new ID comes after the copied fields, so an ID in the request can not replace it.
  recordersOf(demandWriting(request, networkOf(request, groupId))).push({ ...recorder, id: request.world.nextId() });
  return {};
});
route('POST', '/service/api/tlview/nvr/update', (request) => {
  // `groupId` and `id` are taken out so that the recorder keeps its ID and does not store the
  // network's. Fields that the request leaves out stay unchanged.
  const { groupId, id, ...changes } = request.body;
  Object.assign(
    recorderOf(demandWriting(request, networkOf(request, groupId)), (otherRecorder) => otherRecorder.id === id),
    changes,
  );
  return {};
});
route('DELETE', '/service/api/tlview/nvr/delete', (request) => {
  const network = networkOf(request, request.query.groupId);
  // Compared as text, since the ID comes from the query. An unknown ID is refused before the list
  // is touched.
  const removedRecorder = recorderOf(network, ({ id }) => `${id}` === request.query.id);
  network.documents.recorders = recordersOf(network).filter((otherRecorder) => otherRecorder !== removedRecorder);
  return {};
});

/**
 * Finds a recorder by its address in the network. If two share one, the first in the list is
 * meant.
 */
const recorderWithIp = (request: SimulatedCloudRequest, ip: string) => {
  const network = networkOf(request, request.query.groupId);
  return { network, recorder: recorderOf(network, ({ nvrIp }) => nvrIp === ip) };
};

route('GET', '/service/api/itmgt/nvr/login_by_tunnel', (request) => {
  const { network, recorder } = recorderWithIp(request, request.query.nvr_ip ?? '');
  const gateway = gatewayOf(request.world, network);
  // The tunnel runs through the gateway, so no sign-in starts without one that is online.
  if (!gateway || onlineStatusOf(request.world, gateway) !== 'ON') throw new Refusal(4005, 'The gateway is offline');
  // Only starts the sign-in. The result is worked out by `statusOf`, and a new call sets the
  // recorder back to unconnected for six seconds.
  recorder.askedAt = request.world.clock.now();
  return {};
});

/**
 * The status is worked out anew each time and never stored, so changed sign-in data or a recorder
 * going offline shows at the next request.
 */
const statusOf = (world: World, network: Network, { askedAt, nvrIp, nvrUser, nvrPwd }: Doc): Doc => {
  if (!askedAt || world.clock.now() - askedAt < SIGN_IN_MS) return { status: 'unconnect' };
  // The address is checked before the password: a wrong password is reported only if an online
  // recorder has this address.
  const isThere = clientsAt(world, network).some(({ kind, ip, online }) => kind === 'nvr' && ip === nvrIp && online);
  if (!isThere) return { status: 'error', nvrMsg: 'No recorder answers at this address' };
  const isRight = nvrUser === USER && nvrPwd === PASSWORD;
  return isRight
    ? { status: 'connected' }
    : { status: 'error', nvrMsg: 'The recorder refuses the user name or the password' };
};

route('GET', '/logbiz/api/tlview/nvr_status', (request) => {
  const { network, recorder } = recorderWithIp(request, request.query.nvrIp ?? '');
  return statusOf(request.world, network, recorder);
});

/** A camera at the recorder's own port, which no switch knows. */
const cameraAtRecorder = {
  mac: '3a60.0c00.00f1',
  channelName: 'Back yard',
  online: true,
  sn: '',
  port: '',
  portId: '',
};

/** The cameras that the recorders report. */
route('GET', '/service/api/itmgt/terminal/nvr_ipc', (request) => {
  const { world } = request;
  const network = networkOf(request, request.query.groupId);
  const connectedRecorders = recordersOf(network).filter(
    (otherRecorder) => statusOf(world, network, otherRecorder).status === 'connected',
  );
  // Channels are numbered by position in the list, so they move up when a camera before them
  // disappears.
  const cameras = camerasOf(world, network).map((camera, index) => ({
    mac: dottedMacOf(camera.mac),
    channelName: `Channel ${index + 1}`,
    ipcAliasName: aliasOf(world, camera.mac),
    online: camera.online,
    ...connectionOf(world, camera),
  }));
  const list = [...cameras, { ...cameraAtRecorder, ipcAliasName: aliasOf(world, cameraAtRecorder.mac) }];
  // Each connected recorder reports the same cameras, under its own address. With none connected
  // the object is empty.
  return { ipcList: Object.fromEntries(connectedRecorders.map(({ nvrIp }) => [nvrIp, list])) };
});

const AGREEMENT = '/service/api/tlview/config/agreement';
// Turned into a boolean, so a network that never answered gives false.
route('GET', AGREEMENT, (request) => ({ data: !!networkOf(request, request.query.groupId).documents.camerasAgreed }));
route('POST', AGREEMENT, (request) => {
  demandWriting(request, networkOf(request, request.body.groupId)).documents.camerasAgreed = !!request.body.agreement;
  return {};
});
