/*
 * Answers web requests about one device: its history, log, load, users, gateway password, cameras
 * and traffic. Each handler registered with `route` finds its device by serial number first.
 * History and load aren't stored but calculated from the serial number and the world's clock,
 * while users, cameras and traffic come from the world's list of clients. Only the password
 * handlers change the device.
 */
import { demandOnlineDevice, demandWritableDevice, deviceOf, networkOf, onlineStatusOf, pageOf } from '../cloudWorld';
import { Refusal, route, type SimulatedCloudRequest } from '../routes';
import { positionOf } from '../site/switches';
import type { Device, Doc, World } from '../world';

// What the cloud has collected about single devices.

const MINUTE = 60 * 1000;
const HOUR = 60 * MINUTE;
const DAY = 24 * HOUR;

/**
 * A serial number ending in 0123 gives 123. The last four characters must form a number, or NaN
 * spreads into the times and loads calculated from it.
 */
const numberOf = ({ serialNumber }: Device) => Number(serialNumber.slice(-4));

type DeviceEvent = { at: number; kind: string; text: string };

/** Returns a device's history, oldest first. It is made up from the serial number, so that it stays the same. */
const eventsOf = (world: World, device: Device): DeviceEvent[] => {
  const now = world.clock.now();
  const seed = numberOf(device);
  const events: DeviceEvent[] = [];
  const addEvent = (time: number, kind: string, text: string) => events.push({ at: time, kind, text });
  const today = Math.floor(now / DAY);
  // Fourteen days, today included. With seed 123 and day 20000, (615 + 140000) % 22 is 13, so the
  // event falls on hour 13 of that day; 123 + 20000 is odd, so it is an outage, and it lasts 20 +
  // 3 * 15 = 65 minutes.
  for (let day = today - 13; day <= today; day++) {
    const from = day * DAY + ((seed * 5 + day * 7) % 22) * HOUR;
    // Outages and port events take turns from day to day. An outage starts at hour 21 at the
    // latest and lasts 80 minutes at most, so it ends on the same day.
    if ((seed + day) % 2) {
      addEvent(from, 'OFF', 'Device offline');
      addEvent(from + (20 + (seed % 5) * 15) * MINUTE, 'ON', 'Device online');
    } else {
      addEvent(from, 'device_intf_change', `Port ${1 + (day % 4)} is up, 1000 Mbps`);
    }
  }
  addEvent(device.startTime - 2 * DAY, 'upgrade', `Upgraded to ${device.software}`);
  addEvent(device.startTime - MINUTE, 'reboot', 'Device restarted');
  if (onlineStatusOf(world, device) === 'OFF') addEvent(now - HOUR, 'OFF', 'Device offline');
  // Today's events may still lie ahead of the clock and are held back until it reaches them.
  // Sorting is needed because the upgrade and the restart are added after the daily events.
  return events.filter(({ at }) => at <= now).sort((a, b) => a.at - b.at);
};

const isOnOrOff = ({ kind }: DeviceEvent) => kind === 'ON' || kind === 'OFF';

route('GET', '/service/api/device/history/onoff/:sn', (request) => {
  // Both limits are inclusive. A missing one becomes NaN, which fails every comparison, so the
  // list is then empty.
  const { begin, end } = request.query;
  const events = eventsOf(request.world, deviceOf(request, request.params.sn));
  return {
    historys: events
      .filter((event) => isOnOrOff(event) && event.at >= Number(begin) && event.at <= Number(end))
      .map(({ at, kind }) => ({ type: kind, updateTime: at })),
  };
});

const PAGE_SIZE = 10;
/**
 * Puts the newest event first. Reversing in place changes no shared data, as `eventsOf` builds a
 * new array on each call. `count` covers the whole history, `list` just one page.
 */
const answerLog = (request: SimulatedCloudRequest) => {
  const { page, group_id } = request.query;
  networkOf(request, group_id);
  const events = eventsOf(request.world, deviceOf(request, request.params.sn)).reverse();
  const list = pageOf(events, { page, per_page: PAGE_SIZE }, PAGE_SIZE).map(({ at, kind, text }) => ({
    id: `${at}-${kind}`,
    logType: kind === 'ON' || kind === 'OFF' ? 'onoff' : kind,
    logDetail: text,
    operateTime: at,
  }));
  return { data: { count: events.length, list } };
};
route('GET', '/service/api/maint/device/:sn/log/ap', answerLog);
route('GET', '/service/api/maint/device/:sn/log/gateway', answerLog);

/** A load in percent that changes a little every minute. */
const loadOf = (world: World, device: Device, base: number) =>
  base + (numberOf(device) % 17) + 3 * Math.sin(world.clock.now() / MINUTE);

route('GET', '/service/api/sys/current_performance', (request) => {
  const device = deviceOf(request, request.query.sn);
  // With seed 123 the memory rate is 41 + 4 plus a sine between -3 and 3, so it moves between 42
  // and 48. A full wave takes about 6.3 minutes.
  const roundedLoad = (base: number) => Math.round(loadOf(request.world, device, base));
  return { data: { memoryRate: roundedLoad(41), cpuRate: roundedLoad(9) } };
});
route('GET', '/logbiz/api/vu/sysinfo', (request) => {
  const device = deviceOf(request, request.query.sn);
  const roundedLoad = (base: number) => Number(loadOf(request.world, device, base).toFixed(2));
  return { data: { usedRate: roundedLoad(38), cpu: roundedLoad(7) } };
});

route('GET', '/logbiz/api/vu/usersession', (request) => {
  const { lanId } = deviceOf(request, request.query.sn);
  // Counts the online clients of the whole `lanId`, not just those connected to this device; 4
  // users give 148 sessions.
  const userNumber = request.world.clients.filter((client) => client.lanId === lanId && client.online).length;
  return { data: { userNumber, session: userNumber * 37 } };
});

// Passwords of gateways.
const PASSWORD_REFUSED = 4019;

route('POST', '/service/api/gateway/password', (request) => {
  const { sn, password } = request.body;
  const device = demandWritableDevice(request, demandOnlineDevice(request, sn));
  if (!password) throw new Refusal(3, 'The password is missing');
  device.password = password;
  return {};
});
route('PUT', '/service/api/gateway/password/verify', (request) => {
  const device = deviceOf(request, request.body.sn);
  const isRight = request.body.userPassword === device.password;
  // Must come before the throw, or a wrong password would leave no trace on the device. A right
  // one clears an earlier error.
  device.documents.verify = isRight ? undefined : 'VERIFIED_PWD_ERR';
  if (!isRight) throw new Refusal(PASSWORD_REFUSED, 'The device refuses this password');
  return {};
});

/** The ports at which the cloud has found cameras and recorders. */
route('GET', '/switches/:sn/cameras', (request) => {
  const device = deviceOf(request, request.params.sn);
  const foundClients = request.world.clients.filter(
    ({ parentSn, parentPort, kind }) => parentSn === device.serialNumber && parentPort && /^(camera|nvr)$/.test(kind),
  );
  return {
    ports: foundClients.map(({ parentPort, kind, ip, online }): Doc => {
      // `position` counts from 0, the interface name from 1: position 4 becomes `GigabitEthernet
      // 0/5`. If `ports` has no such entry, the row says Down with an empty speed.
      const position = positionOf(device, parentPort);
      const port = device.ports[position];
      return {
        alias: parentPort,
        interfaceGist: `GigabitEthernet 0/${position + 1}`,
        status: port?.up && port.enabled ? 'Up' : 'Down',
        errorType: online ? 'None' : 'NO_FLOW',
        speed: port?.up ? `${port.speed}M` : '',
        deviceType: kind === 'nvr' ? 'NVR' : 'IPC',
        ipOrMacAddress: ip,
      };
    }),
  };
});

const APPS = ['Video meetings', 'Streaming', 'Web pages', 'Software updates', 'Mail', 'Cloud storage'];

/** The traffic of the gateway's clients or of applications in the last day, in bytes. */
route('GET', '/logbiz/api/vu/flow/top', (request) => {
  const { lanId } = deviceOf(request, request.query.sn);
  const clients = request.world.clients.filter((client) => client.lanId === lanId);
  const sumOf = (key: 'upBytes' | 'downBytes') => clients.reduce((total, client) => total + client[key], 0);
  if (request.query.kind === 'Client') {
    return {
      data: clients.map(({ name, mac, upBytes, downBytes }) => ({ name: name || mac, up: upBytes, down: downBytes })),
    };
  }
  // Each application gets half as much as the one before: of 6400 bytes 3200, 1600, 800, 400, 200
  // and 100, which is 63/64 of the total.
  const shareOf = (index: number) => 0.5 ** (index + 1);
  return {
    data: APPS.map((name, index) => ({
      name,
      up: sumOf('upBytes') * shareOf(index),
      down: sumOf('downBytes') * shareOf(index),
    })),
  };
});
