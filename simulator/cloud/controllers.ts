import { deviceOf, dotted, onlineDevice, onlineStatus, paged } from '../cloudWorld';
import { Answer, devicePages, Refusal, route, type SimulatedCloudRequest } from '../routes';
import { isUplink } from '../site/switches';
import { freePort, TUNNEL_HOST, tunnelEnd } from '../tunnels';
import type { Client, Device, Doc, World } from '../world';

// Access controllers. The access points of a controller have its serial number as `networkId`.

const pointsOf = (world: World, { serialNumber }: Device) =>
  world.devices.filter(({ networkId }) => networkId === serialNumber);

const clientsOf = (world: World, controller: Device) => {
  const points = new Map(pointsOf(world, controller).map((point) => [point.serialNumber, point]));
  return world.clients.flatMap((client) => {
    const point = points.get(client.parentSn);
    return point ? [{ client, point }] : [];
  });
};

const isAsked = (value: string, wanted?: string) => !wanted || value.toLowerCase().includes(wanted.toLowerCase());

const answerList = (rows: Doc[], query: Doc) => ({ list: paged(rows, query, 300), totalCount: rows.length });

route('GET', '/service/api/ac/fit_ap/list', (request) => {
  const { world, query } = request;
  const rows = pointsOf(world, deviceOf(request, query.sn)).map((point) => ({
    // The access point's own number, in spite of the name.
    acSn: point.serialNumber,
    sn: point.serialNumber,
    name: point.hostName,
    ip: point.ip,
    mac: dotted(point.mac),
    softVersion: point.software,
    onlineStatus: onlineStatus(world, point),
  }));
  const wanted = rows.filter(
    (row) =>
      isAsked(row.mac, query.ap_mac) &&
      isAsked(row.name, query.ap_name) &&
      isAsked(row.ip, query.ap_ip) &&
      (!query.online_status || query.online_status === row.onlineStatus),
  );
  return answerList(wanted, query);
});

const clientRow = (client: Client, point: Device) => ({
  mac: dotted(client.mac),
  ip: client.ip,
  ssid: client.ssid,
  apMac: dotted(point.mac),
  uplinkRate: Math.round(client.upRate / 1000),
  downlinkRate: Math.round(client.downRate / 1000),
  wifiUp: client.upBytes,
  wifiDown: client.downBytes,
});

route('GET', '/service/api/ac/sta/list', (request) => {
  const { world, query } = request;
  const rows = clientsOf(world, deviceOf(request, query.sn))
    .filter(({ client }) => client.online)
    .map(({ client, point }) => clientRow(client, point))
    .filter(({ mac, ip }) => isAsked(mac, query.mac) && isAsked(ip, query.ip));
  return answerList(rows, query);
});

route('GET', '/logbiz/api/ac/sta/current/count', (request) => {
  const all = clientsOf(request.world, deviceOf(request, request.query.sn));
  return { totalUsers: all.length, activeUsers: all.filter(({ client }) => client.online).length };
});

const yes = (is: boolean) => (is ? 'true' : 'false');

route('GET', '/service/api/ac/:sn/ports', (request) => {
  const device = deviceOf(request, request.params.sn);
  const rows = device.ports.map((port, place) => ({
    id: place + 1,
    name: `GigabitEthernet 0/${place + 1}`,
    alias: `Gi${place + 1}`,
    order: `${place + 1}`,
    mediumType: 'Copper',
    enable: yes(port.enabled),
    isUplink: yes(isUplink(device, port)),
    status: port.up && port.enabled ? 'Up' : 'Down',
    speed: port.up ? `${port.speed}M` : '',
    duplexMode: port.duplex === 'half' ? 'Half' : 'Full',
    type: port.tagged.length ? 'Trunk' : 'Access',
    vlan: port.vlan,
    poeStatus: port.power ? 'On' : 'Off',
    isBlock: 'FALSE',
  }));
  return { portList: paged(rows, request.query, 100) };
});

// Tunnels to the web pages of a controller.

const TUNNEL_OPENING_MS = 5000;
const FIRST_PORT = 40000;

const tunnelRow = ({ world, origin }: SimulatedCloudRequest, tunnelId: number) => {
  const tunnel = world.tunnels.find(({ id }) => id === tunnelId);
  if (!tunnel) throw new Refusal(5, 'The tunnel does not exist');
  const isReady = tunnel.readyAt <= world.clock.now();
  return { data: { tunnelId, ...(isReady && { ipUrl: `${origin}/lan/${TUNNEL_HOST}/${tunnel.port}/` }) } };
};

route('POST', '/service/api/ac/tunnel/create', (request) => {
  const { world, body } = request;
  const { serialNumber: sn } = onlineDevice(request, body.sn);
  if (body.adminProtocol !== 'HTTP' || body.remoteHost !== '127.0.0.1') throw new Refusal(3, 'No such service');
  const id = world.nextId();
  const since = world.clock.now();
  world.tunnels.push({
    id,
    sn,
    targetSn: sn,
    remoteHost: '',
    remotePort: 80,
    remoteService: 'HTTP',
    port: freePort(world, FIRST_PORT),
    since,
    readyAt: since + TUNNEL_OPENING_MS,
    until: tunnelEnd(world),
    failCode: 0,
    closed: false,
  });
  return tunnelRow(request, id);
});
route('POST', '/service/api/ac/tunnel', (request) => {
  deviceOf(request, request.body.sn);
  return tunnelRow(request, Number(request.body.tunnelId));
});

const page = devicePages(({ productType }) => productType === 'AC');
page(
  'GET',
  '/',
  ({ device }) =>
    new Answer(
      `<!doctype html><meta name="viewport" content="width=device-width"><title>${device.hostName}</title>` +
        `<h1>${device.productClass}</h1><form><input type="password"></form>`,
    ),
);
