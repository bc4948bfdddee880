import { lanOf } from '../air';
import { encipher } from '../cipher';
import { deviceOf, devicesOf, mayWrite, networkOf, onlineStatus } from '../cloudWorld';
import { type CloudAsk, Refusal, route } from '../routes';
import { freePort, HOUR, isClosed, TUNNEL_HOST, tunnelEnd } from '../tunnels';
import type { Doc, Network, Tunnel, World } from '../world';

const OPENING_MS = 2500;
const FIRST_PORT = 20000;

const row = (world: World, tunnel: Tunnel): Doc => {
  const finish = tunnel.readyAt <= world.clock.now();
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

route('POST', '/service/api/tunnel/create', (ask) => {
  const { world, body } = ask;
  const device = deviceOf(ask, body.sn);
  if (onlineStatus(world, device) !== 'ON') return { data: { tunnelStatus: 'CLOSED' }, msg: 'The device is offline' };
  const { remoteHost = '', remotePort = 443, remoteService = 'HTTPS', vaildTime = 1 } = body;
  const beside = (ip: string) => world.devices.find((one) => one.ip === ip && one.lanId === device.lanId);
  const target = remoteHost ? beside(remoteHost) : device;
  const answers =
    target || world.clients.some((one) => one.ip === remoteHost && one.lanId === lanOf(world, device).id && one.online);
  const id = world.nextId();
  const now = world.clock.now();
  const tunnel: Tunnel = {
    id,
    sn: device.serialNumber,
    targetSn: target?.serialNumber ?? '',
    remoteHost,
    remotePort: Number(remotePort),
    remoteService,
    port: freePort(world, FIRST_PORT),
    since: now,
    readyAt: now + OPENING_MS,
    until: tunnelEnd(world, vaildTime),
    failCode: answers ? 0 : 1001,
    closed: false,
  };
  world.tunnels.push(tunnel);
  return { data: row(world, tunnel) };
});

const tunnelOf = (ask: CloudAsk) => {
  const { tunnelId, id = tunnelId } = ask.body;
  const tunnel = ask.world.tunnels.find((one) => `${one.id}` === `${id}`);
  if (!tunnel) throw new Refusal(5, 'The tunnel does not exist');
  deviceOf(ask, tunnel.sn);
  return tunnel;
};

route('POST', '/service/api/tunnel/app_get_tunnel', (ask) => ({ data: row(ask.world, tunnelOf(ask)) }));
route('POST', '/service/api/tunnel/destroy', (ask) => {
  tunnelOf(ask).closed = true;
  return {};
});
route('POST', '/service/api/tunnel/web/get_tunnel', (ask) => {
  const tunnel = tunnelOf(ask);
  return { data: { ...row(ask.world, tunnel), domainUrl: `${ask.origin}/lan/${TUNNEL_HOST}/${tunnel.port}/` } };
});
route('POST', '/service/api/tunnel/transit/target/tunnel/list', (ask) => {
  const { remoteClient, remoteHost, length = 3 } = ask.body;
  deviceOf(ask, remoteClient);
  return {
    list: ask.world.tunnels
      .filter((one) => one.sn === remoteClient && one.remoteHost === (remoteHost ?? ''))
      .slice(-length)
      .reverse()
      .map((one) => row(ask.world, one)),
  };
});

// Addresses behind a gateway that the user has saved.
const targetsOf = ({ documents }: Network): Doc[] => {
  documents.tunnelTargets ??= [];
  return documents.tunnelTargets;
};
const writableTargets = (ask: CloudAsk, groupId: unknown) => targetsOf(mayWrite(ask, networkOf(ask, groupId)));

/** Returns the last tunnel to a target, even if it is closed. */
const lastTunnel = (world: World, own: Set<string>, { ip, port }: Doc): Doc => {
  const tunnel = world.tunnels.findLast(
    (one) => own.has(one.sn) && one.remoteHost === ip && one.remotePort === Number(port) && !one.failCode,
  );
  if (!tunnel) return {};
  const { tunnelId, tunnelStatus, localHost, localPort } = row(world, tunnel);
  const vaildTime = Math.round((tunnel.until - tunnel.since) / HOUR);
  return { tunnelId, tunnelStatus, localHost, localPort, vaildTime, finishTime: tunnel.since };
};
route('GET', '/service/api/tunnel/custom_terminal/list', (ask) => {
  const network = networkOf(ask, ask.query.groupId);
  const own = new Set(devicesOf(ask.world, network).map(({ serialNumber }) => serialNumber));
  const list = targetsOf(network).map((one) => ({ ...one, ...lastTunnel(ask.world, own, one) }));
  return { list, totalCount: list.length };
});
route('POST', '/service/api/tunnel/custom_terminal/upsert', (ask) => {
  const list = writableTargets(ask, ask.body.groupId);
  const at = list.findIndex(({ id }) => id === ask.body.id);
  if (at < 0) list.push({ ...ask.body, id: ask.world.nextId() });
  else list[at] = ask.body;
  return {};
});
route('DELETE', '/service/api/tunnel/custom_terminal/del', (ask) => {
  const list = writableTargets(ask, ask.query.groupId);
  const at = list.findIndex(({ id }) => `${id}` === ask.query.id);
  if (at < 0) throw new Refusal(5, 'The entry does not exist');
  list.splice(at, 1);
  return {};
});
