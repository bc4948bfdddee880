/*
 * Manages the guards that limit children's devices, and reports how long those devices used which
 * applications. A guard belongs to a network and is found by the client's MAC address, while
 * requests name the router, from which the network is derived. Most changes go through
 * `findOrAddGuard`, so a client need not be set up before its first rule. The usage report is
 * computed on request from a fixed day, the guards and the clock.
 */
import { demandWriting, deviceOf, devicesOf, dottedMacOf, networkOf } from '../cloudWorld';
import { guardsOf, isCutOff } from '../guarding';
import { Refusal, route, type SimulatedCloudRequest } from '../routes';
import type { Client, Doc, Network } from '../world';

// The guards of children's devices, in the network's document `guards`.

const GUARD = '/service/api/wim/conf/child_guard';

/** A guard as the cloud shows it. */
const shownGuardOf = ({ disconnectUntil, ...guard }: Doc): Doc => guard;

route('GET', `${GUARD}/guard_detail/group/:groupId`, (request) => ({
  list: guardsOf(request.world, networkOf(request, request.params.groupId)).map(shownGuardOf),
}));

/** Returns the network of the router in the query. Throws if the account may only read it. */
const demandNetworkOfRouter = (request: SimulatedCloudRequest): Network => {
  // The query names a router, so the network has to be found through its `networkId`. A router
  // without a network is refused, as there would be nowhere to keep its guards.
  const router = deviceOf(request, request.query.sn);
  const network = request.world.networks.find(({ lnid }) => lnid === router.networkId);
  if (!network) throw new Refusal(4004, 'The router belongs to no network');
  return demandWriting(request, network);
};

/**
 * Both sides are brought into the dotted form first, so that different notations of one address
 * match.
 */
const isSameMac = (a: unknown, b: unknown) => dottedMacOf(`${a}`) === dottedMacOf(`${b}`);

/** Returns the guard of a client. Creates it if there is none. */
const findOrAddGuard = (request: SimulatedCloudRequest, mac: unknown = request.query.mac): Doc => {
  // `demandNetworkOfRouter` also checks that the account may write, so the routes built on this
  // function need no check of their own. The new guard is pushed onto the list from `guardsOf`,
  // which therefore has to be the stored one.
  const guards = guardsOf(request.world, demandNetworkOfRouter(request));
  const knownGuard = guards.find((guard) => isSameMac(guard.mac, mac));
  if (knownGuard) return knownGuard;
  const auditPolicy = { id: request.world.nextId(), urlFbtEnable: false, appFbtList: [], urlFbtList: [] };
  const guard = { mac: dottedMacOf(`${mac}`), sn: request.query.sn, pause: 0, disconnect: 0, auditPolicy };
  guards.push(guard);
  return guard;
};

route('POST', `${GUARD}/action/init`, (request) => ({ data: shownGuardOf(findOrAddGuard(request)) }));

route('DELETE', `${GUARD}/action/del_user`, (request) => {
  const { documents } = demandNetworkOfRouter(request);
  const deletedMacs = (request.body.list ?? []) as string[];
  // Stores a new list instead of changing the old one. Addresses without a guard are ignored, and
  // an empty request deletes nothing.
  documents.guards = (documents.guards ?? []).filter(
    ({ mac }: Doc) => !deletedMacs.some((entry) => isSameMac(entry, mac)),
  );
  return {};
});

route('POST', `${GUARD}/user/names`, (request) => {
  const guards = guardsOf(request.world, demandNetworkOfRouter(request));
  for (const { mac, name } of (request.body.list ?? []) as Doc[]) {
    // Renames existing guards but creates none: a name for an unknown address is skipped.
    const guard = guards.find((otherGuard) => isSameMac(otherGuard.mac, mac));
    if (guard) guard.name = name;
  }
  return {};
});

const MINUTE = 60000;

route('PUT', `${GUARD}/action/pause_or_disconnect`, (request) => {
  const { pause, disconnect, disconnect_time } = request.query;
  const minutes = disconnect === 'true' ? Number(disconnect_time) : 0;
  // A missing time becomes NaN, which also fails this test. The refusal comes before
  // `findOrAddGuard`, so a bad request leaves no new guard behind.
  if (disconnect === 'true' && !(minutes > 0)) throw new Refusal(3, 'disconnect_time is missing');
  const now = request.world.clock.now();
  // `pause` holds the moment at which it began, or 0, whereas `disconnect` holds minutes. Thirty
  // minutes put `disconnectUntil` 1,800,000 ms ahead. Without a disconnection it equals the
  // present moment. Each call sets all three, so a pause alone ends a running disconnection.
  Object.assign(findOrAddGuard(request), {
    pause: pause === 'true' ? now : 0,
    disconnect: minutes,
    disconnectUntil: now + minutes * MINUTE,
  });
  return {};
});

route('PUT', `${GUARD}/audit_policy/app_switch`, (request) => {
  const { auditPolicy } = findOrAddGuard(request);
  const { app, enable } = request.query;
  // The application is removed first and then added at the end if it is to be blocked. Switching
  // it on twice thus leaves one entry.
  const otherApps = auditPolicy.appFbtList.filter((entry: string) => entry !== app);
  auditPolicy.appFbtList = enable === 'true' ? [...otherApps, app] : otherApps;
  return {};
});

route('PUT', `${GUARD}/audit_policy/url_fbt_switch`, (request) => {
  findOrAddGuard(request).auditPolicy.urlFbtEnable = request.query.enable === 'true';
  return {};
});

/**
 * Turns a function on the list of websites into a handler. The POST and DELETE routes below differ
 * just in the function they pass.
 */
const editWebsites = (edit: (list: string[], url: string) => string[]) => (request: SimulatedCloudRequest) => {
  const { auditPolicy } = findOrAddGuard(request);
  auditPolicy.urlFbtList = edit(auditPolicy.urlFbtList, `${request.query.url ?? ''}`);
  return {};
};
route(
  'POST',
  `${GUARD}/audit_policy/url`,
  editWebsites((list, url) => {
    // Adding needs an address. An address already in the list moves to the end instead of
    // appearing twice.
    if (!url) throw new Refusal(3, 'url is missing');
    return [...list.filter((entry) => entry !== url), url];
  }),
);
route(
  'DELETE',
  `${GUARD}/audit_policy/url`,
  editWebsites((list, url) => list.filter((entry) => entry !== url)),
);

// A gateway's report on the applications that its clients use. Its document `appUsage` replaces the usual one.
route('POST', '/service/api/device/trigger/entry', (request) => {
  deviceOf(request, `${request.query.sn}`).documents.usageAsked = request.world.clock.now();
  return {};
});
// The report is ready at once, so the state is 'FINISH' from the start. Before the first request
// `triggerTime` is undefined.
route('GET', '/service/api/device/trigger/entry/status', (request) => ({
  data: { triggerTime: deviceOf(request, `${request.query.sn}`).documents.usageAsked, state: 'FINISH' },
}));

/** Minutes that a child spends on a day with each group of applications. */
const usualDay: [group: string, minutes: number][] = [
  ['网络游戏', 46],
  ['视频|音乐|直播', 71],
  ['社交软件', 18],
  ['其他', 12],
];

const usageOf = (request: SimulatedCloudRequest, client: Client, { appFbtList }: Doc): Doc => {
  // The clock counts milliseconds, but the times in the report are in seconds.
  const now = Math.floor(request.world.clock.now() / 1000);
  // A client without Internet has used nothing for an hour.
  const pause = isCutOff(request.world, client) ? 3600 : 60;
  // The four groups add up to 147 minutes, so `online` is 8820 seconds. Blocked groups disappear
  // from `groupList`, though not from `appList`. The index counts after that filter: the first
  // group left was last used 60 seconds ago, the second 1860, or 3600 and 5400 seconds if the
  // client is cut off.
  return {
    mac: dottedMacOf(client.mac),
    time: 'today',
    online: usualDay.reduce((sum, [, minutes]) => sum + minutes * 60, 0),
    appList: usualDay.map(([name, minutes]) => ({ name, online: minutes * 60 })),
    groupList: usualDay
      .filter(([name]) => !appFbtList?.includes(name))
      .map(([name], index) => ({ name, last: now - pause - index * 1800 })),
  };
};

route('GET', '/service/api/device/entry/user_app_info', (request) => {
  const { world } = request;
  const router = deviceOf(request, `${request.query.sn}`);
  const network = world.networks.find(({ lnid }) => lnid === router.networkId);
  const guards = network ? guardsOf(world, network) : [];
  // A router without a network gets an empty set and no guards, which leads to an empty report and
  // not to an error.
  const serialNumbers = network
    ? new Set(devicesOf(world, network).map(({ serialNumber }) => serialNumber))
    : new Set();
  // A client appears if its parent device belongs to this network and it has a guard. The others
  // are dropped by the empty list.
  const usage = world.clients.flatMap((client) => {
    const guard = serialNumbers.has(client.parentSn) && guards.find(({ mac }) => isSameMac(mac, client.mac));
    return guard ? [usageOf(request, client, guard.auditPolicy)] : [];
  });
  // The added millisecond makes `updateTime` later than a `triggerTime` set at the same moment, so
  // the report counts as newer than the request for it.
  return { updateTime: world.clock.now() + 1, data: router.documents.appUsage ?? usage };
});
