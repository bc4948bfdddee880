import { logChange } from '../changeLog';
import { devicesOf, lanOfNetwork, mayWrite, networkOf } from '../cloudWorld';
import { setWireless } from '../device/config';
import { commonTypeOf } from '../models';
import { Refusal, route, type SimulatedCloudRequest } from '../routes';
import type { Doc, Network, SsidEntry } from '../world';
import { saveDocument } from './sceneVlans';
import { document, gatewayOf, poolsOf, ssidsOf } from './smartScene';

// The Wi-Fis of a scene, the VLANs that are kept apart, and the bandwidth limits. What only the cloud keeps is in the
// network's documents `vlanAcl` and `flowPolicies`.

const SSIDS = '/service/api/smartscene/network/ssid';

route('GET', SSIDS, (request) => ({
  data: ssidsOf(request.world, networkOf(request, request.query.group_id)).map(
    ({ wlanId, vlanId, ssidName, password, tmngt }) => ({
      wlanId: Number(wlanId),
      ...(vlanId && { vlanId: Number(vlanId) }),
      ssidName,
      password,
      tmngt,
    }),
  ),
}));

const setSsids = (request: SimulatedCloudRequest, network: Network, edit: (ssids: SsidEntry[]) => SsidEntry[]) => {
  const lan = lanOfNetwork(request.world, network.lnid);
  if (!lan) throw new Refusal(4004, 'The network has no devices');
  setWireless(request.world, lan, { ...lan.documents.wireless, ssidList: edit(ssidsOf(request.world, network)) });
  const points = devicesOf(request.world, network).filter(({ productType }) => commonTypeOf(productType) === 'AP');
  logChange(request.world, network, points, 'Wi-Fi');
  return {};
};

route('POST', SSIDS, (request) => {
  const network = mayWrite(request, networkOf(request, request.query.group_id));
  const givenEntries = request.body as Doc[];
  return setSsids(request, network, (ssids) => {
    const changed = givenEntries.map(({ ssidName, password, vlanId, wlanId, isGuest, tmngt }) => ({
      mode: 'ap',
      relatedRadio: '1,2',
      enable: 'true',
      fowardType: 'bridge',
      ...ssids.find((ssid) => `${ssid.wlanId}` === `${wlanId}`),
      ssidName,
      password: password ?? '',
      encryptionMode: password ? 'wpa_wpa2-psk' : 'open',
      vlanId: `${vlanId}`,
      wlanId: `${wlanId}`,
      guest: `${!!isGuest}`,
      ...(tmngt && { tmngt }),
    }));
    const otherEntries = ssids.filter((ssid) => !changed.some(({ wlanId }) => `${ssid.wlanId}` === wlanId));
    return [...otherEntries, ...changed].sort((a, b) => Number(a.wlanId) - Number(b.wlanId));
  });
});

route('DELETE', SSIDS, (request) => {
  const network = networkOf(request, request.query.group_id);
  const isMeant = ({ wlanId }: Doc) => `${wlanId}` === request.query.wlan_id;
  if (!ssidsOf(request.world, network).some(isMeant)) throw new Refusal(37024, 'The Wi-Fi does not exist');
  return setSsids(request, network, (ssids) => ssids.filter((ssid) => !isMeant(ssid)));
});

const isolated = (network: Network): number[] => network.documents.vlanAcl?.rejectLanVlanIds ?? [];

route('GET', '/service/api/smartscene/acl/config', (request) => ({
  list: isolated(networkOf(request, request.query.group_id)),
}));

route('POST', '/service/api/smartscene/acl/change', (request) => {
  const { groupId, enable, vlanList } = request.body;
  const network = mayWrite(request, networkOf(request, groupId));
  const others = isolated(network).filter((vlan) => !vlanList.includes(vlan));
  network.documents.vlanAcl = {
    rejectWanVlanIds: [],
    ...network.documents.vlanAcl,
    rejectLanVlanIds: enable ? [...others, ...vlanList] : others,
  };
  const gateway = gatewayOf(request.world, network);
  if (gateway) logChange(request.world, network, [gateway], 'Rules');
  return {};
});

const FLOW = '/service/api/smartscene/flowctrl';
const policiesOf = (network: Network): Doc[] => network.documents.flowPolicies ?? [];

route('GET', `${FLOW}/config`, (request) => {
  const network = networkOf(request, request.query.group_id);
  const gateway = gatewayOf(request.world, network);
  const { tcSwitch, list = [] } = gateway ? document(request.world, gateway, 'flowctrl') : {};
  return {
    globalList: list.map(({ ifname, downloadBand, uploadBand }: Doc) => ({
      sn: gateway?.serialNumber,
      portName: ifname,
      isEnable: tcSwitch === 'on',
      downwidth: downloadBand * 1000,
      upwidth: uploadBand * 1000,
    })),
    flowIpPolicyList: policiesOf(network),
  };
});

const GUEST_WLAN_ID = 8;

route('GET', '/service/api/smartscene/guestssid/config', (request) => {
  const network = networkOf(request, request.query.group_id);
  const guests = ssidsOf(request.world, network).find(({ wlanId }) => Number(wlanId) === GUEST_WLAN_ID);
  if (!guests) return { list: [] };
  const pool = poolsOf(request.world, network).find(({ vlanId }) => `${vlanId}` === `${guests.vlanId}`);
  const isTheirs = ({ comment, ipStart }: Doc) => comment === guests.ssidName || ipStart === pool?.gwDhcpIpStart;
  return { list: [{ wlanId: GUEST_WLAN_ID, flowIpPolicyList: policiesOf(network).filter(isTheirs) }] };
});

const setLines = (request: SimulatedCloudRequest, isOn: boolean) => {
  const network = mayWrite(request, networkOf(request, request.body.groupId));
  const gateway = gatewayOf(request.world, network);
  if (!gateway) throw new Refusal(37006, 'There is no gateway');
  const before = document(request.world, gateway, 'flowctrl');
  const lines: Doc[] = request.body.list;
  const rows = lines.map(({ portName, downwidth, upwidth }) => ({
    ifname: portName,
    downloadBand: `${downwidth / 1000}`,
    uploadBand: `${upwidth / 1000}`,
  }));
  const otherEntries = (before.list as Doc[]).filter(({ ifname }) => !rows.some((row) => row.ifname === ifname));
  const list = isOn ? [...otherEntries, ...rows] : before.list;
  saveDocument(request.world, gateway, 'devConfig.set', 'flowctrl', { ...before, tcSwitch: isOn ? 'on' : 'off', list });
  logChange(request.world, network, [gateway], 'Bandwidth');
  return {};
};
route('POST', `${FLOW}/global`, (request) => setLines(request, true));
route('DELETE', `${FLOW}/global`, (request) => setLines(request, false));

const setPolicies = (request: SimulatedCloudRequest, edit: (before: Doc[], givenEntries: Doc[]) => Doc[]) => {
  const network = mayWrite(request, networkOf(request, request.body.groupId));
  network.documents.flowPolicies = edit(policiesOf(network), request.body.list);
  const gateway = gatewayOf(request.world, network);
  if (gateway) logChange(request.world, network, [gateway], 'Bandwidth');
  return {};
};
route('POST', `${FLOW}/ippolicy`, (request) =>
  setPolicies(request, (before, givenEntries) => [...before, ...givenEntries]),
);
route('PUT', `${FLOW}/ippolicy`, (request) =>
  setPolicies(request, (before, givenEntries) => {
    const list = [...before];
    for (const policy of givenEntries) {
      const named = list.findIndex(({ comment }) => comment === policy.comment);
      const index = named < 0 ? list.findIndex(({ ipStart }) => ipStart === policy.ipStart) : named;
      if (index < 0) throw new Refusal(37025, 'The policy does not exist');
      list[index] = policy;
    }
    return list;
  }),
);
route('DELETE', `${FLOW}/ippolicy`, (request) =>
  setPolicies(request, (before, givenEntries) =>
    before.filter(
      ({ comment, ipStart }) => !givenEntries.some((entry) => entry.comment === comment && entry.ipStart === ipStart),
    ),
  ),
);
