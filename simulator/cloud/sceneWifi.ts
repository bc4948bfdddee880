/*
 * Answers the requests about a network's Wi-Fis, its isolated VLANs and its bandwidth limits.
 * Changes to the Wi-Fis go through one helper that writes the whole list into the LAN's wireless
 * settings. Limits for an Internet line live in the gateway's own `flowctrl` document, so setting
 * them needs a gateway, while limits for single addresses are stored with the network and also
 * work without one. The changes end with an entry in the change log, on the access points or on
 * the gateway.
 */
import { logChange } from '../changeLog';
import { demandWriting, devicesOf, lanOfNetwork, networkOf } from '../cloudWorld';
import { setWireless } from '../device/config';
import { commonTypeOf } from '../models';
import { Refusal, route, type SimulatedCloudRequest } from '../routes';
import { GUEST_WLAN_ID } from '../site/make';
import type { Doc, Network, SsidEntry } from '../world';
import { saveDocument } from './sceneVlans';
import { gatewayOf, poolsOf, readDocument, ssidsOf } from './smartScene';

// The Wi-Fis of a scene, the VLANs that are kept apart, and the bandwidth limits. What only the cloud keeps is in the
// network's documents `vlanAcl` and `flowPolicies`.

const SSIDS = '/service/api/smartscene/network/ssid';

// Ids are stored as text but sent as numbers. A Wi-Fi without a VLAN is sent without the field
// `vlanId`.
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

/** Changes the Wi-Fis of a network. `edit` returns the new list. */
const changeSsids = (request: SimulatedCloudRequest, network: Network, edit: (ssids: SsidEntry[]) => SsidEntry[]) => {
  // `edit` runs before anything is written, so a refusal here or an error in `edit` leaves the
  // settings as they were. The spread keeps the wireless settings other than the list.
  const lan = lanOfNetwork(request.world, network.lnid);
  if (!lan) throw new Refusal(4004, 'The network has no devices');
  setWireless(request.world, lan, { ...lan.documents.wireless, ssidList: edit(ssidsOf(request.world, network)) });
  const accessPoints = devicesOf(request.world, network).filter(
    ({ productType }) => commonTypeOf(productType) === 'AP',
  );
  logChange(request.world, network, accessPoints, 'Wi-Fi');
  return {};
};

route('POST', SSIDS, (request) => {
  const network = demandWriting(request, networkOf(request, request.query.group_id));
  const sentEntries = request.body as Doc[];
  return changeSsids(request, network, (ssids) => {
    // The order of the spreads matters: defaults first, then the stored Wi-Fi with the same
    // `wlanId`, then the request. So an existing Wi-Fi keeps its mode, radios and fields unknown
    // here, while a new one gets the defaults. Without a password the Wi-Fi becomes open.
    const changedSsids = sentEntries.map(({ ssidName, password, vlanId, wlanId, isGuest, tmngt }) => ({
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
    // Stored entries that were sent again drop out here, or they would appear twice. With 1, 2 and
    // 3 stored and 2 sent, this leaves 1 and 3, and the sort then gives 1, 2, 3.
    const otherSsids = ssids.filter((ssid) => !changedSsids.some(({ wlanId }) => `${ssid.wlanId}` === wlanId));
    // The ids are text, so they are compared as numbers: "10" has to come after "2".
    return [...otherSsids, ...changedSsids].sort((a, b) => Number(a.wlanId) - Number(b.wlanId));
  });
});

route('DELETE', SSIDS, (request) => {
  const network = networkOf(request, request.query.group_id);
  const isDeleted = ({ wlanId }: Doc) => `${wlanId}` === request.query.wlan_id;
  // Without this check, an unknown id would still rewrite the same list and add an entry to the
  // change log.
  if (!ssidsOf(request.world, network).some(isDeleted)) throw new Refusal(37024, 'The Wi-Fi does not exist');
  return changeSsids(request, network, (ssids) => ssids.filter((ssid) => !isDeleted(ssid)));
});

/** Returns the VLANs whose devices can't reach those of other VLANs. */
const isolatedVlansOf = (network: Network): number[] => network.documents.vlanAcl?.rejectLanVlanIds ?? [];

route('GET', '/service/api/smartscene/acl/config', (request) => ({
  list: isolatedVlansOf(networkOf(request, request.query.group_id)),
}));

route('POST', '/service/api/smartscene/acl/change', (request) => {
  const { groupId, enable, vlanList } = request.body;
  const network = demandWriting(request, networkOf(request, groupId));
  // Taking the sent VLANs out first serves both cases and avoids duplicates. With 10 and 20
  // isolated and 20 and 30 sent, 10 remains: enabling gives 10, 20, 30, and disabling gives 10.
  const otherVlans = isolatedVlansOf(network).filter((vlan) => !vlanList.includes(vlan));
  network.documents.vlanAcl = {
    rejectWanVlanIds: [],
    ...network.documents.vlanAcl,
    rejectLanVlanIds: enable ? [...otherVlans, ...vlanList] : otherVlans,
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
  // Without a gateway the list of lines is empty, but the policies are still returned. `tcSwitch`
  // is one switch for the whole gateway, so its lines all show the same `isEnable`.
  const { tcSwitch, list = [] } = gateway ? readDocument(request.world, gateway, 'flowctrl') : {};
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

route('GET', '/service/api/smartscene/guestssid/config', (request) => {
  const network = networkOf(request, request.query.group_id);
  const guests = ssidsOf(request.world, network).find(({ wlanId }) => Number(wlanId) === GUEST_WLAN_ID);
  if (!guests) return { list: [] };
  const pool = poolsOf(request.world, network).find(({ vlanId }) => `${vlanId}` === `${guests.vlanId}`);
  // A policy belongs to the guests if it bears the name of their Wi-Fi or starts at the first
  // address of their pool. The address can still find it after the Wi-Fi was renamed.
  const isTheirs = ({ comment, ipStart }: Doc) => comment === guests.ssidName || ipStart === pool?.gwDhcpIpStart;
  return { list: [{ wlanId: GUEST_WLAN_ID, flowIpPolicyList: policiesOf(network).filter(isTheirs) }] };
});

/** Limits the bandwidth of the Internet lines in the request, or ends the limits of all lines if `isOn` is false. */
const setLineBandwidths = (request: SimulatedCloudRequest, isOn: boolean) => {
  const network = demandWriting(request, networkOf(request, request.body.groupId));
  const gateway = gatewayOf(request.world, network);
  if (!gateway) throw new Refusal(37006, 'There is no gateway');
  const before = readDocument(request.world, gateway, 'flowctrl');
  const lines: Doc[] = request.body.list;
  // The gateway stores a thousandth of the sent value, as text: 50000 becomes "50", and the GET
  // route multiplies it back to 50000.
  const newLines = lines.map(({ portName, downwidth, upwidth }) => ({
    ifname: portName,
    downloadBand: `${downwidth / 1000}`,
    uploadBand: `${upwidth / 1000}`,
  }));
  const otherLines = (before.list as Doc[]).filter(
    ({ ifname }) => !newLines.some((newLine) => newLine.ifname === ifname),
  );
  // Ending the limits leaves the stored list alone and only turns the switch off, so the former
  // values can still be read. Turning them on replaces the lines that were sent and keeps the
  // others.
  const list = isOn ? [...otherLines, ...newLines] : before.list;
  saveDocument(request.world, gateway, 'devConfig.set', 'flowctrl', { ...before, tcSwitch: isOn ? 'on' : 'off', list });
  logChange(request.world, network, [gateway], 'Bandwidth');
  return {};
};
route('POST', `${FLOW}/global`, (request) => setLineBandwidths(request, true));
route('DELETE', `${FLOW}/global`, (request) => setLineBandwidths(request, false));

/** Changes the network's bandwidth limits for single addresses. `edit` returns the new list. */
const changePolicies = (request: SimulatedCloudRequest, edit: (before: Doc[], sentPolicies: Doc[]) => Doc[]) => {
  const network = demandWriting(request, networkOf(request, request.body.groupId));
  // The list is assigned only after `edit` has returned, so a refusal in it changes nothing.
  network.documents.flowPolicies = edit(policiesOf(network), request.body.list);
  const gateway = gatewayOf(request.world, network);
  if (gateway) logChange(request.world, network, [gateway], 'Bandwidth');
  return {};
};
route('POST', `${FLOW}/ippolicy`, (request) =>
  changePolicies(request, (before, sentEntries) => [...before, ...sentEntries]),
);
route('PUT', `${FLOW}/ippolicy`, (request) =>
  changePolicies(request, (before, sentEntries) => {
    // Works on a copy, because a later policy may be refused after earlier ones were already
    // replaced.
    const list = [...before];
    for (const policy of sentEntries) {
      // The name is tried first, then the start address. A policy can thus get a new address under
      // its old name, or a new name at its old address, but not both in one step.
      const indexByName = list.findIndex(({ comment }) => comment === policy.comment);
      const index = indexByName < 0 ? list.findIndex(({ ipStart }) => ipStart === policy.ipStart) : indexByName;
      if (index < 0) throw new Refusal(37025, 'The policy does not exist');
      // The sent policy replaces the whole entry. Fields that it lacks are lost, not merged.
      list[index] = policy;
    }
    return list;
  }),
);
// Here name and start address must both match, unlike in the change above. Sent policies that
// match nothing are ignored.
route('DELETE', `${FLOW}/ippolicy`, (request) =>
  changePolicies(request, (before, sentEntries) =>
    before.filter(
      ({ comment, ipStart }) =>
        !sentEntries.some((sentPolicy) => sentPolicy.comment === comment && sentPolicy.ipStart === ipStart),
    ),
  ),
);
