import { logChange } from '../changeLog';
import { demandWriting, devicesOf, lanOfNetwork, networkOf } from '../cloudWorld';
import { linesOf } from '../internetLines';
import { route, type SimulatedCloudRequest } from '../routes';
import { GUEST_WLAN_ID } from '../site/make';
import { isSwitch, switchSettingsOf } from '../site/switches';
import { sayTo } from '../webPage';
import type { Device, Doc, Network, World } from '../world';
import { introductionsFor } from './programIntroductions';
import { hasTelevision } from './scenePorts';
import { gatewayOf, readDocument, ssidsOf } from './smartScene';

// The scene of a network, and its programmes.

const sceneNames: Record<string, string> = {
  COMMON: 'General',
  HOTEL: 'Hotel',
  SMB: 'Office',
  VILLA: 'Villa',
  STORE: 'Shop',
  SUPERMARKET: 'Supermarket',
  EDU: 'School',
  APARTMENT: 'Apartments',
  MONITOR: 'Cameras',
  CHAIN: 'Chain store',
  DEWELLING: 'Home',
};

type Program = { id: string; name: string; within?: Program[]; only?: RegExp };

const programs: Program[] = [
  { id: 'base_network', name: 'Network' },
  { id: 'guest_ssid', name: 'Guest Wi-Fi' },
  {
    id: 'smart_wan',
    name: 'Internet lines',
    within: [{ id: 'mllb', name: 'Line balancing' }],
  },
  { id: 'route_map', name: 'Routes' },
  { id: 'smart_flow_control', name: 'Bandwidth' },
  { id: 'bandwidth_monitoring', name: 'Bandwidth alarm' },
  { id: 'ip_manage', name: 'Addresses' },
  { id: 'online_guard', name: 'Access rules' },
  { id: 'wifi_qr_code', name: 'Wi-Fi by QR code' },
  {
    id: 'cctv',
    name: 'Cameras',
    within: [
      { id: 'loop_prevention', name: 'Loop prevention' },
      { id: 'nvr_login', name: 'Recorders' },
    ],
  },
  { id: 'custom_tunnel', name: 'Remote access' },
  { id: 'iptv', name: 'IPTV', only: /COMMON|HOTEL|VILLA|APARTMENT|DEWELLING/ },
  { id: 'high_density', name: 'Crowded places', only: /COMMON|HOTEL|EDU/ },
  { id: 'remote_work', name: 'Remote office', only: /COMMON|SMB|CHAIN/ },
  { id: 'cloud_print', name: 'Cloud printing', only: /COMMON|SMB|STORE|HOTEL/ },
  { id: 'smart_community', name: 'Community', only: /COMMON|APARTMENT|DEWELLING/ },
];

/** Returns the programmes that the cloud offers for a kind of place, such as "HOTEL". */
const programsFor = (sceneType: string) => programs.filter(({ only }) => !only || only.test(sceneType));

const HALL_ACCESS_POINTS = 4;
/** Matches the numbers of the alarms about the bandwidth. */
const BANDWIDTH_ALARM = /^900[34]$/;

/**
 * Tells whether a network uses a programme, by looking at its settings and devices. Programmes are extras that the
 * application offers for a network. `id` names one, such as "guest_ssid".
 */
const isInUse = (request: SimulatedCloudRequest, network: Network, gateway: Device, id: string): boolean => {
  const { world } = request;
  const { documents } = network;
  const isFilled = (name: string) => !!documents[name]?.length;
  const isGuarded = () => {
    const { accessCtrl } = lanOfNetwork(world, network.lnid)?.documents ?? documents;
    return [documents.guards, accessCtrl?.list, gateway.documents.access_ctrl?.list].some((list) => !!list?.length);
  };
  const uses: Record<string, () => boolean> = {
    base_network: () => true,
    guest_ssid: () => ssidsOf(world, network).some(({ wlanId }) => Number(wlanId) === GUEST_WLAN_ID),
    iptv: () => hasTelevision(request, network),
    custom_tunnel: () => isFilled('tunnelTargets'),
    ip_manage: () => isFilled('ipRanges'),
    online_guard: isGuarded,
    cloud_print: () => isFilled('printers'),
    wifi_qr_code: () => isFilled('posters'),
    nvr_login: () => isFilled('recorders'),
    bandwidth_monitoring: () =>
      (documents.warnSwitches ?? []).some(
        ({ warnType, warnEnable }: Doc) => BANDWIDTH_ALARM.test(warnType) && warnEnable,
      ),
    mllb: () => isBalancing(gateway),
    loop_prevention: () =>
      devicesOf(world, network).some((device) => isSwitch(device) && switchSettingsOf(device).guard.enable),
    // Command-line routers have limits, but no such document.
    smart_flow_control: () =>
      gateway.productType !== 'GATEWAY' && readDocument(world, gateway, 'flowctrl').tcSwitch === 'on',
    remote_work: () => !!gateway.documents.vpn?.vpdnEnalbe,
    route_map: () => isFilled('policyRoutes'),
    smart_community: () => isFilled('communityDevices'),
    high_density: () =>
      devicesOf(world, network).filter(({ productType }) => productType === 'KIV').length >= HALL_ACCESS_POINTS,
  };
  return uses[id]?.() ?? false;
};

const isBalancing = ({ documents }: Device) => documents.mllb?.enable === '1';

/** Returns why the network can't use a programme. */
const obstacleFor = (world: World, network: Network, gateway: Device, id: string) => {
  if (id === 'remote_work' && gateway.productType !== 'GATEWAY') {
    return { code: 37040, msg: 'This needs a router with VPN, such as the VU90' };
  }
  const isAlone = id === 'mllb' && linesOf(world, network).length < 2;
  return isAlone ? { code: 37041, msg: 'The network has one Internet line only' } : undefined;
};

/**
 * Returns a programme, such as a Wi-Fi for guests, as the cloud lists it: whether the network can use it, whether it
 * does, and the programmes within it.
 */
const programRowOf = (
  request: SimulatedCloudRequest,
  network: Network,
  gateway: Device,
  { id, name, within = [] }: Program,
): Doc => {
  const subList = within.map((program) => programRowOf(request, network, gateway, program));
  const reason = obstacleFor(request.world, network, gateway, id);
  return {
    businessId: id,
    businessName: name,
    isSupport: !reason && (!subList.length || subList.some(({ isSupport }) => isSupport)),
    hasConfigured: subList.length
      ? subList.some(({ hasConfigured }) => hasConfigured)
      : isInUse(request, network, gateway, id),
    ...(reason && { params: { msg: reason.msg, unSupportCode: reason, needUpgradeDevs: [] } }),
    subList,
  };
};

const SCENE = '/service/api/smartscene/network/:groupId';

route('GET', `${SCENE}/scene`, (request) => {
  const network = networkOf(request, request.params.groupId);
  const { sceneType, documents } = network;
  const gateway = gatewayOf(request.world, network);
  return {
    ...(sceneType && { sceneType, sceneTypeName: sceneNames[sceneType] ?? sceneType }),
    alias: documents.sceneAlias ?? '',
    supportSmartScene: !!gateway,
    businessList: gateway
      ? programsFor(sceneType).map((program) => programRowOf(request, network, gateway, program))
      : null,
  };
});

/** Sets the scene. Without `alias` in the query the old one stays. */
const setScene = (request: SimulatedCloudRequest, groupId: unknown, scene: unknown) => {
  const network = demandWriting(request, networkOf(request, groupId));
  network.sceneType = `${scene}`;
  if (request.query.alias !== undefined) network.documents.sceneAlias = request.query.alias;
  return {};
};
route('POST', `${SCENE}/scene/:scene`, (request) => setScene(request, request.params.groupId, request.params.scene));
route('PUT', `${SCENE}/scene/:scene`, (request) => setScene(request, request.params.groupId, request.params.scene));
route('POST', '/service/api/sceneconfv2/reconf/updscene', (request) =>
  setScene(request, request.query.group_id, request.query.scene),
);

route('GET', `${SCENE}/business`, (request) => {
  networkOf(request, request.params.groupId);
  return {
    list: Object.entries(sceneNames).map(([sceneType, sceneTypeName]) => ({
      sceneType,
      sceneTypeName,
      buinessList: programsFor(sceneType).map(({ id, name }) => ({ businessId: id, businessName: name })),
    })),
  };
});

const programOf = (id: string) =>
  programs.flatMap((program) => [program, ...(program.within ?? [])]).find((program) => program.id === id);

route('POST', `${SCENE}/introduction`, (request) => {
  const { world } = request;
  const introductions = introductionsFor(world, networkOf(request, request.params.groupId), sayTo(request));
  const countUsers = (id: string) =>
    world.networks.filter((network) => {
      const gateway = gatewayOf(world, network);
      return gateway && isInUse(request, network, gateway, id);
    }).length;
  const wantedIds: string[] = request.body.list ?? [];
  return {
    list: wantedIds.map((businessId) => {
      const { about = '', now = '', brings = [], steps = [] } = introductions[businessId] ?? {};
      return {
        businessId,
        businessName: programOf(businessId)?.name ?? businessId,
        businessDesc: `${about}\n${now}`,
        totalNum: countUsers(businessId),
        hotList: brings,
        configSteps: steps,
      };
    }),
  };
});

// Routes: which addresses use which Internet line.

const ROUTES = '/service/api/smartscene/routemap/config';
const routesOf = (network: Network): Doc[] => network.documents.policyRoutes ?? [];
const isSameRoute = (a: Doc, b: Doc) => a.lanIp === b.lanIp && a.wanIp === b.wanIp;

/** Answers requests that add or delete routes. `edit` returns the new list. */
const setRoutes = (request: SimulatedCloudRequest, edit: (otherRoutes: Doc[], sentRoutes: Doc[]) => Doc[]) => {
  const network = demandWriting(request, networkOf(request, request.body.groupId));
  const sentRoutes: Doc[] = request.body.list;
  const otherRoutes = routesOf(network).filter(
    (oldRoute) => !sentRoutes.some((sentRoute) => isSameRoute(oldRoute, sentRoute)),
  );
  network.documents.policyRoutes = edit(otherRoutes, sentRoutes);
  const gateway = gatewayOf(request.world, network);
  if (gateway) logChange(request.world, network, [gateway], 'Routes');
  return {};
};
route('GET', ROUTES, (request) => ({ list: routesOf(networkOf(request, request.query.group_id)) }));
route('POST', ROUTES, (request) => setRoutes(request, (otherRoutes, sentRoutes) => [...otherRoutes, ...sentRoutes]));
route('DELETE', ROUTES, (request) => setRoutes(request, (otherRoutes) => otherRoutes));

const stories: Record<string, [first: string, second: string]> = {
  guest_ssid: [
    'Visitors scan, and are online. What you print, share or watch stays out of their reach.',
    'A café lost its till to a guest’s laptop once. With a Wi-Fi of their own that can’t happen.',
  ],
  iptv: [
    'The cable that is there carries television, too. No second one has to be pulled.',
    'Forty rooms got television in one afternoon, over the access points in them.',
  ],
  remote_work: [
    'The files and printers of the office are at hand, wherever you open your laptop.',
    'Eleven people worked from home for a winter, and nobody missed the server.',
  ],
};

/**
 * Returns the material that presents programmes, such as "Guest Wi-Fi", to the user: two texts and a film for each.
 * `origin`: the simulator's address, for the links in it.
 */
const materialsOf = (origin: string) =>
  Object.entries(stories).flatMap(([id, texts]) => {
    const name = programOf(id)?.name ?? id;
    const picUrl = `${origin}/cloud/pictures/${encodeURIComponent(name)}`;
    const makeMaterial = (type: string, mId: string, title: string, details: Doc) => ({
      type,
      route: id,
      mId: `${id}-${mId}`,
      title,
      details,
    });
    const caseList = [{ desc: `${name} at Harbor View`, url: `${origin}/pages/articles/${id}` }];
    return [
      ...texts.map((desc, index) =>
        makeMaterial('smartSceneIntro', `${index + 1}`, name, { plan: index + 1, desc, picUrl, caseList }),
      ),
      makeMaterial('smartSceneVideo', 'film', `${name} in two minutes`, { picUrl }),
    ];
  });

route(
  'POST',
  '/material/query',
  ({ body, origin }) => {
    const { mTypes = [], limit = 10, offset = 0 } = body;
    const ofTypes = materialsOf(origin).filter(({ type }) => mTypes.includes(type));
    return { results: ofTypes.slice(offset, offset + limit) };
  },
  { open: true },
);
