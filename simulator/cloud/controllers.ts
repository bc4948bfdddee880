/*
 * Answers questions about an access controller's access points, clients and ports, and opens
 * tunnels to its web page. Clients are found in two steps, from the controller to its access
 * points and from there by the client's `parentSn`. The lists of access points and clients are
 * built as complete rows, then filtered and finally cut into pages. A tunnel is stored in
 * `world.tunnels` when it is created, and the application has to ask again until the clock reaches
 * its `readyAt`.
 */
import { demandOnlineDevice, deviceOf, dottedMacOf, onlineStatusOf, pageOf } from '../cloudWorld';
import { Refusal, route, type SimulatedCloudRequest } from '../routes';
import { isUplink } from '../site/switches';
import { freePortFrom, TUNNEL_HOST, tunnelEndAfter } from '../tunnels';
import type { Client, Device, Doc, Port, World } from '../world';

// Access controllers. The access points of a controller have its serial number as `networkId`.

/** Returns the access points that a controller manages. */
const accessPointsOf = (world: World, { serialNumber }: Device) =>
  world.devices.filter(({ networkId }) => networkId === serialNumber);

/**
 * Pairs each client with its access point, because the rows need data of both. Offline clients are
 * included; callers that don't want them must filter.
 */
const clientsOf = (world: World, controller: Device) => {
  const points = new Map(
    accessPointsOf(world, controller).map((accessPoint) => [accessPoint.serialNumber, accessPoint]),
  );
  // An empty array drops a client that hangs on another controller's access point, so this one
  // pass both selects and pairs.
  return world.clients.flatMap((client) => {
    const accessPoint = points.get(client.parentSn);
    return accessPoint ? [{ client, point: accessPoint }] : [];
  });
};

/** Tells whether a value contains the searched text. Without one it does. */
const fitsSearch = (value: string, searchedText?: string) =>
  !searchedText || value.toLowerCase().includes(searchedText.toLowerCase());

/**
 * `totalCount` counts the rows before paging, so that the application knows how many there are
 * beyond the page.
 */
const answerList = (rows: Doc[], query: Doc) => ({ list: pageOf(rows, query, 300), totalCount: rows.length });

route('GET', '/service/api/ac/fit_ap/list', (request) => {
  const { world, query } = request;
  const rows = accessPointsOf(world, deviceOf(request, query.sn)).map((accessPoint) => ({
    // The access point's own number, in spite of the name.
    acSn: accessPoint.serialNumber,
    sn: accessPoint.serialNumber,
    name: accessPoint.hostName,
    ip: accessPoint.ip,
    mac: dottedMacOf(accessPoint.mac),
    softVersion: accessPoint.software,
    onlineStatus: onlineStatusOf(world, accessPoint),
  }));
  // Filters finished rows, so the search sees the MAC address in the dotted form of the answer.
  // Texts may match in part and in any case, but the status must be equal.
  const foundRows = rows.filter(
    (row) =>
      fitsSearch(row.mac, query.ap_mac) &&
      fitsSearch(row.name, query.ap_name) &&
      fitsSearch(row.ip, query.ap_ip) &&
      (!query.online_status || query.online_status === row.onlineStatus),
  );
  return answerList(foundRows, query);
});

/**
 * Rates are divided by 1000 and rounded, so 86,500 becomes 87; the byte counts are passed on
 * unchanged.
 */
const clientRowOf = (client: Client, accessPoint: Device) => ({
  mac: dottedMacOf(client.mac),
  ip: client.ip,
  ssid: client.ssid,
  apMac: dottedMacOf(accessPoint.mac),
  uplinkRate: Math.round(client.upRate / 1000),
  downlinkRate: Math.round(client.downRate / 1000),
  wifiUp: client.upBytes,
  wifiDown: client.downBytes,
});

route('GET', '/service/api/ac/sta/list', (request) => {
  const { world, query } = request;
  const rows = clientsOf(world, deviceOf(request, query.sn))
    .filter(({ client }) => client.online)
    .map(({ client, point }) => clientRowOf(client, point))
    .filter(({ mac, ip }) => fitsSearch(mac, query.mac) && fitsSearch(ip, query.ip));
  return answerList(rows, query);
});

// `totalUsers` includes clients that are offline: with five known and three online the answer is 5
// and 3.
route('GET', '/logbiz/api/ac/sta/current/count', (request) => {
  const clients = clientsOf(request.world, deviceOf(request, request.query.sn));
  return { totalUsers: clients.length, activeUsers: clients.filter(({ client }) => client.online).length };
});

const flagText = (isOn: boolean) => (isOn ? 'true' : 'false');

route('GET', '/service/api/ac/:sn/ports', (request) => {
  const device = deviceOf(request, request.params.sn);
  /** Returns a port of the controller as the cloud lists it. */
  const portRowOf = (port: Port, position: number) => ({
    id: position + 1,
    name: `GigabitEthernet 0/${position + 1}`,
    alias: `Gi${position + 1}`,
    order: `${position + 1}`,
    mediumType: 'Copper',
    enable: flagText(port.enabled),
    isUplink: flagText(isUplink(device, port)),
    status: port.up && port.enabled ? 'Up' : 'Down',
    speed: port.up ? `${port.speed}M` : '',
    duplexMode: port.duplex === 'half' ? 'Half' : 'Full',
    type: port.tagged.length ? 'Trunk' : 'Access',
    vlan: port.vlan,
    poeStatus: port.power ? 'On' : 'Off',
    isBlock: 'FALSE',
  });
  // Rows are numbered before the page is cut out, so a port keeps its number on each page.
  // Position 0 becomes "GigabitEthernet 0/1".
  return { portList: pageOf(device.ports.map(portRowOf), request.query, 100) };
});

// Tunnels to the web pages of a controller.

const TUNNEL_OPENING_MS = 5000;
/**
 * The search for a free port starts here.
 */
const FIRST_PORT = 40000;

/** Answers with a tunnel. It has an address only once it is ready. */
const answerTunnel = ({ world, origin }: SimulatedCloudRequest, tunnelId: number) => {
  const tunnel = world.tunnels.find(({ id }) => id === tunnelId);
  // Also reached when the id was no number, since NaN equals no id.
  if (!tunnel) throw new Refusal(5, 'The tunnel does not exist');
  // A tunnel created at 10,000 is ready from 15,000 on; at 14,999 the answer still has only the
  // id. Spreading `false` adds no field.
  const isReady = tunnel.readyAt <= world.clock.now();
  return { data: { tunnelId, ...(isReady && { ipUrl: `${origin}/lan/${TUNNEL_HOST}/${tunnel.port}/` }) } };
};

route('POST', '/service/api/ac/tunnel/create', (request) => {
  const { world, body } = request;
  const { serialNumber: sn } = demandOnlineDevice(request, body.sn);
  // Checked before an id is drawn and the tunnel is stored, so a refused request leaves nothing
  // behind.
  if (body.adminProtocol !== 'HTTP' || body.remoteHost !== '127.0.0.1') throw new Refusal(3, 'No such service');
  const id = world.nextId();
  // Read once, so that `readyAt` lies exactly `TUNNEL_OPENING_MS` after `since`.
  const since = world.clock.now();
  world.tunnels.push({
    id,
    sn,
    targetSn: sn,
    remoteHost: '',
    remotePort: 80,
    remoteService: 'HTTP',
    port: freePortFrom(world, FIRST_PORT),
    since,
    readyAt: since + TUNNEL_OPENING_MS,
    until: tunnelEndAfter(world),
    failCode: 0,
    closed: false,
  });
  return answerTunnel(request, id);
});
route('POST', '/service/api/ac/tunnel', (request) => {
  deviceOf(request, request.body.sn);
  // Ids are compared with `===`, so one that arrives as text must become a number first.
  return answerTunnel(request, Number(request.body.tunnelId));
});
