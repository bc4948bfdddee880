import { logChange } from '../changeLog';
import { devicesOf, lanOfNetwork, mayWrite, networkOf } from '../cloudWorld';
import { setWireless } from '../device/config';
import { commonTypeOf } from '../models';
import { type CloudAsk, Refusal, route } from '../routes';
import type { Doc, Network } from '../world';
import { saveDocument } from './sceneVlans';
import { document, gatewayOf, poolsOf, ssidsOf } from './smartScene';

// The Wi-Fis of a scene, the VLANs that are kept apart, and the bandwidth limits. What only the cloud keeps is in the
// network's documents `vlanAcl` and `flowPolicies`.

const SSIDS = '/service/api/smartscene/network/ssid';

route('GET', SSIDS, (ask) => ({
  data: ssidsOf(ask.world, networkOf(ask, ask.query.group_id)).map(({ wlanId, vlanId, ssidName, password, tmngt }) => ({
    wlanId: Number(wlanId),
    ...(vlanId && { vlanId: Number(vlanId) }),
    ssidName,
    password,
    tmngt,
  })),
}));

const setSsids = (ask: CloudAsk, network: Network, edit: (ssids: Doc[]) => Doc[]) => {
  const lan = lanOfNetwork(ask.world, network.lnid);
  if (!lan) throw new Refusal(4004, 'The network has no devices');
  setWireless(ask.world, lan, { ...lan.documents.wireless, ssidList: edit(ssidsOf(ask.world, network)) });
  const points = devicesOf(ask.world, network).filter(({ productType }) => commonTypeOf(productType) === 'AP');
  logChange(ask.world, network, points, 'Wi-Fi');
  return {};
};

route('POST', SSIDS, (ask) => {
  const network = mayWrite(ask, networkOf(ask, ask.query.group_id));
  const given = ask.body as Doc[];
  return setSsids(ask, network, (ssids) => {
    const changed = given.map(({ ssidName, password, vlanId, wlanId, isGuest, tmngt }) => ({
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
    const others = ssids.filter((ssid) => !changed.some(({ wlanId }) => `${ssid.wlanId}` === wlanId));
    return [...others, ...changed].sort((a, b) => Number(a.wlanId) - Number(b.wlanId));
  });
});

route('DELETE', SSIDS, (ask) => {
  const network = networkOf(ask, ask.query.group_id);
  const isMeant = ({ wlanId }: Doc) => `${wlanId}` === ask.query.wlan_id;
  if (!ssidsOf(ask.world, network).some(isMeant)) throw new Refusal(37024, 'The Wi-Fi does not exist');
  return setSsids(ask, network, (ssids) => ssids.filter((ssid) => !isMeant(ssid)));
});

const isolated = (network: Network): number[] => network.documents.vlanAcl?.rejectLanVlanIds ?? [];

route('GET', '/service/api/smartscene/acl/config', (ask) => ({
  list: isolated(networkOf(ask, ask.query.group_id)),
}));

route('POST', '/service/api/smartscene/acl/change', (ask) => {
  const { groupId, enable, vlanList } = ask.body;
  const network = mayWrite(ask, networkOf(ask, groupId));
  const others = isolated(network).filter((vlan) => !vlanList.includes(vlan));
  network.documents.vlanAcl = {
    rejectWanVlanIds: [],
    ...network.documents.vlanAcl,
    rejectLanVlanIds: enable ? [...others, ...vlanList] : others,
  };
  const gateway = gatewayOf(ask.world, network);
  if (gateway) logChange(ask.world, network, [gateway], 'Rules');
  return {};
});

const FLOW = '/service/api/smartscene/flowctrl';
const policiesOf = (network: Network): Doc[] => network.documents.flowPolicies ?? [];

route('GET', `${FLOW}/config`, (ask) => {
  const network = networkOf(ask, ask.query.group_id);
  const gateway = gatewayOf(ask.world, network);
  const { tcSwitch, list = [] } = gateway ? document(ask.world, gateway, 'flowctrl') : {};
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

route('GET', '/service/api/smartscene/guestssid/config', (ask) => {
  const network = networkOf(ask, ask.query.group_id);
  const guests = ssidsOf(ask.world, network).find(({ wlanId }) => Number(wlanId) === GUEST_WLAN_ID);
  if (!guests) return { list: [] };
  const pool = poolsOf(ask.world, network).find(({ vlanId }) => `${vlanId}` === `${guests.vlanId}`);
  const isTheirs = ({ comment, ipStart }: Doc) => comment === guests.ssidName || ipStart === pool?.gwDhcpIpStart;
  return { list: [{ wlanId: GUEST_WLAN_ID, flowIpPolicyList: policiesOf(network).filter(isTheirs) }] };
});

const setLines = (ask: CloudAsk, isOn: boolean) => {
  const network = mayWrite(ask, networkOf(ask, ask.body.groupId));
  const gateway = gatewayOf(ask.world, network);
  if (!gateway) throw new Refusal(37006, 'There is no gateway');
  const before = document(ask.world, gateway, 'flowctrl');
  const lines: Doc[] = ask.body.list;
  const rows = lines.map(({ portName, downwidth, upwidth }) => ({
    ifname: portName,
    downloadBand: `${downwidth / 1000}`,
    uploadBand: `${upwidth / 1000}`,
  }));
  const others = (before.list as Doc[]).filter(({ ifname }) => !rows.some((row) => row.ifname === ifname));
  const list = isOn ? [...others, ...rows] : before.list;
  saveDocument(ask.world, gateway, 'devConfig.set', 'flowctrl', { ...before, tcSwitch: isOn ? 'on' : 'off', list });
  logChange(ask.world, network, [gateway], 'Bandwidth');
  return {};
};
route('POST', `${FLOW}/global`, (ask) => setLines(ask, true));
route('DELETE', `${FLOW}/global`, (ask) => setLines(ask, false));

const setPolicies = (ask: CloudAsk, edit: (before: Doc[], given: Doc[]) => Doc[]) => {
  const network = mayWrite(ask, networkOf(ask, ask.body.groupId));
  network.documents.flowPolicies = edit(policiesOf(network), ask.body.list);
  const gateway = gatewayOf(ask.world, network);
  if (gateway) logChange(ask.world, network, [gateway], 'Bandwidth');
  return {};
};
route('POST', `${FLOW}/ippolicy`, (ask) => setPolicies(ask, (before, given) => [...before, ...given]));
route('PUT', `${FLOW}/ippolicy`, (ask) =>
  setPolicies(ask, (before, given) => {
    const list = [...before];
    for (const policy of given) {
      const named = list.findIndex(({ comment }) => comment === policy.comment);
      const at = named < 0 ? list.findIndex(({ ipStart }) => ipStart === policy.ipStart) : named;
      if (at < 0) throw new Refusal(37025, 'The policy does not exist');
      list[at] = policy;
    }
    return list;
  }),
);
route('DELETE', `${FLOW}/ippolicy`, (ask) =>
  setPolicies(ask, (before, given) =>
    before.filter(({ comment, ipStart }) => !given.some((one) => one.comment === comment && one.ipStart === ipStart)),
  ),
);
