/*
 * Lets developers look at the simulated world and change it. `answerConsole` renders it as a web
 * page, while `answerWorld` returns its entries as data and merges changes into them. Both work
 * directly on the live world, so a change shows up at the page's next reload.
 */
import { isCutOff } from './guarding';
import { Answer, type SimulatedRequest } from './routes';
import { card, html, webPage } from './webPage';
import type { Client, Doc, World } from './world';

/**
 * Cells match the headings by position only, so a new column needs its name and its value at the
 * same place.
 */
const tableOf = (title: string, names: string[], rows: unknown[][]) =>
  card(
    title,
    html`<div class="table"><table><tr>${names.map((name) => html`<th>${name}</th>`)}</tr>${rows.map(
      (cells) => html`<tr>${cells.map((cell) => html`<td>${cell}</td>`)}</tr>`,
    )}</table></div>`,
  );

const timeTextOf = (time: number) => new Date(time).toLocaleTimeString('en-GB');

const style = `
main{max-width:1280px}
section{min-width:0}
.table{overflow-x:auto}
table{border-collapse:collapse;overflow-wrap:normal}
td,th{padding:8px 16px 8px 0;border-top:1px solid #E6EAF1;text-align:left}
th{border:0;color:#566175;font-size:12px}
`;

/**
 * Answers `/console`, a page for developers: it lists the codes that were sent, accounts, phones, networks and devices.
 */
export const answerConsole = (request: SimulatedRequest) => {
  const { world } = request;
  const { letters, accounts, phones, networks, devices } = world;
  // The letters are copied before `reverse`, which works in place and would otherwise turn round
  // the world's own list. Networks and devices are cut to the first 100 and 200, though the device
  // count of a network covers all its devices.
  const tables = [
    tableOf(
      'Codes and letters',
      ['time', 'to', 'code', 'text'],
      [...letters].reverse().map((letter) => [timeTextOf(letter.at), letter.to, letter.code, letter.text]),
    ),
    tableOf(
      'Accounts',
      ['account', 'password', 'name', 'kind'],
      accounts.map((account) => [account.account, account.password, account.name, account.kind]),
    ),
    tableOf(
      'Phones',
      ['id', 'Wi-Fi', 'address'],
      [...phones.values()].map((phone) => [phone.id, phone.wifiOn ? phone.ssid : 'off', phone.ip]),
    ),
    tableOf(
      'Networks',
      ['group', 'name', 'lnid', 'devices'],
      networks
        .slice(0, 100)
        .map((network) => [
          network.groupId,
          network.name,
          network.lnid,
          devices.filter((device) => device.networkId === network.lnid).length,
        ]),
    ),
    tableOf(
      'Devices',
      ['serial number', 'model', 'name', 'address', 'state', 'password', 'network'],
      devices
        .slice(0, 200)
        .map((device) => [
          device.serialNumber,
          device.productClass,
          device.hostName,
          device.ip,
          device.status,
          device.password,
          device.networkName,
        ]),
    ),
  ];
  return webPage(
    request,
    { title: 'Simulator', style, script: 'setTimeout(() => location.reload(), 5000);' },
    html`<h1>Simulated world, ${timeTextOf(world.clock.now())}</h1>`,
    tables,
  );
};

/**
 * The field that identifies an entry of each kind. It also limits what can be asked for: a kind
 * that isn't named here gets a 404, even if the world has such a field.
 */
const keyNames: Record<string, string> = {
  accounts: 'account',
  devices: 'serialNumber',
  networks: 'groupId',
  tenants: 'id',
  lans: 'id',
  clients: 'mac',
  phones: 'id',
};

/**
 * Changes nested objects field by field, but replaces arrays whole. To change one element, send an
 * object with its index: `{"radios": {"0": {"chutil": 50}}}` leaves the other radios as they are.
 * A sent `null` is stored as the value.
 */
const merge = (target: Doc, change: Doc) => {
  for (const [name, value] of Object.entries(change)) {
    // Parsed JSON can hold this name as an ordinary key. Following it would merge the values into
    // the prototype that other objects share.
    if (name === '__proto__') continue;
    const isRecord = value && typeof value === 'object' && !Array.isArray(value);
    if (isRecord && target[name] && typeof target[name] === 'object') merge(target[name], value);
    else target[name] = value;
  }
};

/**
 * Answers requests that read or change the simulated world, such as its devices: `GET /world/devices` lists them,
 * `GET /world/devices/<serial number>` returns one, and `PATCH` there sets the given fields. `PATCH /world/clock` sets
 * the time to `now`.
 */
export const answerWorld = ({ world, path, method, body, headers }: SimulatedRequest) => {
  // The path comes without `/world`: `/devices/X1` gives the kind `devices` and the key `X1`.
  const [, kind = '', key] = path.split('/');
  const mayChange = method === 'PATCH' && `${headers['content-type']}`.includes('json');
  if (kind === 'clock') {
    const time = new Date(body?.now).getTime();
    // A missing or unreadable `now` gives `NaN`, which leaves the clock alone; the answer is then
    // just the present time.
    if (mayChange && time) world.clock.moveTo(time);
    return { now: world.clock.now() };
  }
  const keyName = keyNames[kind];
  const collection = world[kind as keyof World];
  const list = (collection instanceof Map ? [...collection.values()] : collection) as Doc[] | undefined;
  if (!keyName || !list) return new Answer({ msg: `Ask for one of ${Object.keys(keyNames).join(', ')}` }, 404);
  if (!key) return list;
  const entry = list.find((otherEntry) => `${otherEntry[keyName]}` === decodeURIComponent(key));
  if (!entry) return new Answer({ msg: `No ${kind} ${key}` }, 404);
  if (mayChange) merge(entry, body);
  // `isCutOff` is worked out for the answer and put into a copy, so it isn't stored with the
  // client.
  return kind === 'clients' ? { ...entry, isCutOff: isCutOff(world, entry as Client) } : entry;
};
