/*
 * Opens, lists and closes tunnels to devices or to other addresses in their LAN, and keeps the
 * targets that a user has saved for a network. Tunnels live in `world.tunnels` in order of
 * creation, and a destroyed one stays there marked as closed, so histories can still show it. No
 * timer moves a tunnel on: `tunnelRowOf` works out its state from the stored times whenever it is
 * asked. Saved targets are kept apart from tunnels and matched to them by address and port.
 */
import { lanOf } from '../air';
import { encipher } from '../cipher';
import { demandWriting, deviceOf, devicesOf, networkOf, onlineStatusOf } from '../cloudWorld';
import { Refusal, route, type SimulatedCloudRequest } from '../routes';
import { freePortFrom, HOUR, isClosed, TUNNEL_HOST, tunnelEndAfter } from '../tunnels';
import type { Doc, Network, Tunnel, World } from '../world';

const OPENING_MS = 2500;
const FIRST_PORT = 20000;

/**
 * Returns a tunnel as the cloud shows it, with the password for the device at its end. While it opens, a failure isn't
 * known yet.
 */
const tunnelRowOf = (world: World, tunnel: Tunnel): Doc => {
  // With `readyAt` 12500 the row says CREATING at 12499 and has finished opening at 12500. Being
  // closed takes precedence, so a tunnel destroyed at 11000 shows CLOSED although `finish` is
  // still false.
  const finish = tunnel.readyAt <= world.clock.now();
  // Undefined if the tunnel leads to something other than one of the world's devices; `webPwd` is
  // then empty. For a device, `cloudPassword` goes before its own password.
  const target = world.devices.find(({ serialNumber }) => serialNumber === tunnel.targetSn);
  return {
    id: `${tunnel.id}`,
    tunnelId: `${tunnel.id}`,
    sn: tunnel.sn,
    tunnelStatus: isClosed(world, tunnel) ? 'CLOSED' : finish ? 'ESTABLISHED' : 'CREATING',
    finish,
    failCode: finish ? tunnel.failCode : 0,
    failMsg: tunnel.failCode && finish ? 'Nothing answers at this address' : '',
    ip: TUNNEL_HOST,
    port: tunnel.port,
    remoteService: tunnel.remoteService,
    remoteHost: tunnel.remoteHost,
    remotePort: tunnel.remotePort,
    localHost: TUNNEL_HOST,
    localPort: tunnel.port,
    startTime: tunnel.since,
    finishTime: tunnel.until,
    webPwd: target ? encipher(target.documents.cloudPassword ?? target.password, world.deviceKey) : '',
  };
};

route('POST', '/service/api/tunnel/create', (request) => {
  const { world, body } = request;
  const device = deviceOf(request, body.sn);
  // An offline device gets a normal answer with a closed status, not a refusal, and no tunnel is
  // stored.
  if (onlineStatusOf(world, device) !== 'ON') return { data: { tunnelStatus: 'CLOSED' }, msg: 'The device is offline' };
  const { remoteHost = '', remotePort = 443, remoteService = 'HTTPS', vaildTime = 1 } = body;
  // An IP address is only meaningful within one LAN, so the LAN must match too; another site may
  // use the same address.
  const findDevice = (ip: string) =>
    world.devices.find((otherDevice) => otherDevice.ip === ip && otherDevice.lanId === device.lanId);
  // Without a remote host the tunnel ends at the device itself.
  const target = remoteHost ? findDevice(remoteHost) : device;
  // Either a device or an online client at this address will do. An unreachable address still gets
  // a tunnel, with a fail code that `tunnelRowOf` holds back until the opening time is over.
  const isReachable =
    target ||
    world.clients.some(
      (client) => client.ip === remoteHost && client.lanId === lanOf(world, device).id && client.online,
    );
  const id = world.nextId();
  const now = world.clock.now();
  // `remotePort` is made a number because `lastTunnelTo` compares it strictly with a number; a
  // text '443' would never match.
  const tunnel: Tunnel = {
    id,
    sn: device.serialNumber,
    targetSn: target?.serialNumber ?? '',
    remoteHost,
    remotePort: Number(remotePort),
    remoteService,
    port: freePortFrom(world, FIRST_PORT),
    since: now,
    readyAt: now + OPENING_MS,
    until: tunnelEndAfter(world, vaildTime),
    failCode: isReachable ? 0 : 1001,
    closed: false,
  };
  // Must go to the end: `lastTunnelTo` and the transit list take the last entries as the newest.
  world.tunnels.push(tunnel);
  return { data: tunnelRowOf(world, tunnel) };
});

/**
 * Accepts `id` or `tunnelId`, with `id` first, and compares as text, so 7 and '7' find the same
 * tunnel.
 */
const demandTunnel = (request: SimulatedCloudRequest) => {
  const { tunnelId, id = tunnelId } = request.body;
  const tunnel = request.world.tunnels.find((otherTunnel) => `${otherTunnel.id}` === `${id}`);
  if (!tunnel) throw new Refusal(5, 'The tunnel does not exist');
  // The result isn't used; the call lets `deviceOf` refuse the request before the tunnel is handed
  // out.
  deviceOf(request, tunnel.sn);
  return tunnel;
};

route('POST', '/service/api/tunnel/app_get_tunnel', (request) => ({
  data: tunnelRowOf(request.world, demandTunnel(request)),
}));
route('POST', '/service/api/tunnel/destroy', (request) => {
  demandTunnel(request).closed = true;
  return {};
});
route('POST', '/service/api/tunnel/web/get_tunnel', (request) => {
  const tunnel = demandTunnel(request);
  return {
    data: { ...tunnelRowOf(request.world, tunnel), domainUrl: `${request.origin}/lan/${TUNNEL_HOST}/${tunnel.port}/` },
  };
});
route('POST', '/service/api/tunnel/transit/target/tunnel/list', (request) => {
  const { remoteClient, remoteHost, length = 3 } = request.body;
  deviceOf(request, remoteClient);
  // Newest first: of tunnels 1 to 5 a length of 3 gives 5, 4, 3. Without `remoteHost` only tunnels
  // to the device itself match, since those were stored with an empty host.
  return {
    list: request.world.tunnels
      .filter((tunnel) => tunnel.sn === remoteClient && tunnel.remoteHost === (remoteHost ?? ''))
      .slice(-length)
      .reverse()
      .map((tunnel) => tunnelRowOf(request.world, tunnel)),
  };
});

// Addresses behind a gateway that the user has saved.
const targetsOf = ({ documents }: Network): Doc[] => {
  // Creates the list at first use and returns the stored array itself, so callers save by changing
  // it in place. A copy would lose their changes.
  documents.tunnelTargets ??= [];
  return documents.tunnelTargets;
};
const writableTargetsOf = (request: SimulatedCloudRequest, groupId: unknown) =>
  targetsOf(demandWriting(request, networkOf(request, groupId)));

/** Returns the last tunnel to a target, even if it is closed. */
const lastTunnelTo = (world: World, serialNumbers: Set<string>, { ip, port }: Doc): Doc => {
  // Tunnels with a fail code are passed over, even while they are still opening, so a failed
  // attempt doesn't hide an earlier one that worked.
  const tunnel = world.tunnels.findLast(
    (otherTunnel) =>
      serialNumbers.has(otherTunnel.sn) &&
      otherTunnel.remoteHost === ip &&
      otherTunnel.remotePort === Number(port) &&
      !otherTunnel.failCode,
  );
  if (!tunnel) return {};
  const { tunnelId, tunnelStatus, localHost, localPort } = tunnelRowOf(world, tunnel);
  const vaildTime = Math.round((tunnel.until - tunnel.since) / HOUR);
  return { tunnelId, tunnelStatus, localHost, localPort, vaildTime, finishTime: tunnel.since };
};
route('GET', '/service/api/tunnel/custom_terminal/list', (request) => {
  const network = networkOf(request, request.query.groupId);
  const serialNumbers = new Set(devicesOf(request.world, network).map(({ serialNumber }) => serialNumber));
  // The tunnel's fields are spread last and win over saved ones of the same name. For a target
  // without a tunnel `lastTunnelTo` returns an empty object, and the entry stays as saved.
  const list = targetsOf(network).map((target) => ({
    ...target,
    ...lastTunnelTo(request.world, serialNumbers, target),
  }));
  return { list, totalCount: list.length };
});
route('POST', '/service/api/tunnel/custom_terminal/upsert', (request) => {
  const list = writableTargetsOf(request, request.body.groupId);
  const index = list.findIndex(({ id }) => id === request.body.id);
  // `id` comes after the body so that the new number replaces whatever id was sent. A known entry
  // is replaced as a whole below, so fields missing from the body are gone.
  if (index < 0) list.push({ ...request.body, id: request.world.nextId() });
  else list[index] = request.body;
  return {};
});
route('DELETE', '/service/api/tunnel/custom_terminal/del', (request) => {
  const list = writableTargetsOf(request, request.query.groupId);
  const index = list.findIndex(({ id }) => `${id}` === request.query.id);
  if (index < 0) throw new Refusal(5, 'The entry does not exist');
  list.splice(index, 1);
  return {};
});
