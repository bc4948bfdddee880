/*
 * Lists, adds, changes and deletes a network's Wi-Fis, with the same handlers under two paths that
 * differ only in how they find the network. Each handler works on a copy from `ssidsToEdit`, and a
 * change counts only once `write` has handed the copy to `setWireless`.
 */
import { demandOnlineDevice, demandWriting, lanOfNetwork, networkOf } from '../cloudWorld';
import { setWireless } from '../device/config';
import { Refusal, route, type SimulatedCloudRequest } from '../routes';
import type { Network, SsidEntry } from '../world';

// A network's Wi-Fis, in its only template or its access controller. The template's id is the group id plus 500000.

const TEMPLATE = '/service/api/conf/template/:templateId';
const CONTROLLER = '/service/api/ac/:sn';

/**
 * Template 500042 belongs to group 42. An id that isn't a number becomes `NaN`, matches no group
 * and is refused by `networkOf`.
 */
const networkOfTemplate = (request: SimulatedCloudRequest) =>
  networkOf(request, Number(request.params.templateId) - 500000);
const networkOfController = (request: SimulatedCloudRequest) => {
  const { networkId } = demandOnlineDevice(request, request.params.sn);
  const network = request.world.networks.find(({ lnid }) => lnid === networkId);
  return networkOf(request, network?.groupId);
};

/** Returns a copy of the network's Wi-Fis, and a function that saves it after changes. */
const ssidsToEdit = (request: SimulatedCloudRequest, network: Network) => {
  const lan = lanOfNetwork(request.world, network.lnid);
  if (!lan) throw new Refusal(4004, 'The network has no devices');
  // The copy keeps the stored list untouched until `save` has checked the right to write.
  // `networkOf` makes that check for PUT and DELETE, but not for the POST that adds a Wi-Fi.
  const ssidList: SsidEntry[] = structuredClone(lan.documents.wireless?.ssidList ?? []);
  const save = () => {
    demandWriting(request, network);
    setWireless(request.world, lan, { ...lan.documents.wireless, ssidList });
    return {};
  };
  return { ssidList, write: save };
};

/** Returns an SSID with its id. An added SSID has an id of its own, even if it takes the place of a deleted one. */
const withId = (ssid: SsidEntry) => ({ ppskEnable: 'false', id: Number(ssid.wlanId) + 9000, ...ssid });

for (const [path, networkAt] of [
  [TEMPLATE, networkOfTemplate],
  [CONTROLLER, networkOfController],
] as const) {
  route('GET', `${path}/ssids`, (request) => ({
    ssidList: ssidsToEdit(request, networkAt(request)).ssidList.map(withId),
  }));
  route('POST', `${path}/ssid`, (request) => {
    const { ssidList, write } = ssidsToEdit(request, networkAt(request));
    const { wlanId } = request.body;
    // Numbers are compared as text, so 3 and "3" count as the same.
    if (!wlanId || ssidList.some((entry) => `${entry.wlanId}` === `${wlanId}`))
      throw new Refusal(3, 'The number is taken');
    // The body may override `enable`, but not the id, which comes after it.
    ssidList.push({ enable: 'true', ...request.body, id: 20000 + request.world.nextId() });
    return write();
  });
  const demandSsid = (request: SimulatedCloudRequest) => {
    const ssids = ssidsToEdit(request, networkAt(request));
    // Looks for the id that the list shows: an entry with `wlanId` 3 and no id of its own is found
    // as 9003.
    const index = ssids.ssidList.findIndex((entry) => `${withId(entry).id}` === request.params.id);
    if (index < 0) throw new Refusal(4004, 'The Wi-Fi does not exist');
    return { ...ssids, at: index };
  };
  route('PUT', `${path}/ssid/:id`, (request) => {
    const { ssidList, write, at } = demandSsid(request);
    // The id is taken out of the body so that a change can't overwrite the stored one.
    const { id, ...changes } = request.body;
    ssidList[at] = { ...ssidList[at], ...changes };
    return write();
  });
  route('DELETE', `${path}/ssid/:id`, (request) => {
    const { ssidList, write, at } = demandSsid(request);
    ssidList.splice(at, 1);
    return write();
  });
}

route('GET', '/service/api/conf/group/:groupId/wifi_templates', (request) => ({
  tempList: [{ id: 500000 + networkOf(request, request.params.groupId).groupId }],
}));
route('GET', `${TEMPLATE}/wlan_ids`, (request) => ({
  wlanIds: ssidsToEdit(request, networkOfTemplate(request))
    .ssidList.map(({ wlanId }) => wlanId)
    .join(),
}));
