/*
 * Reads and changes the MAC filters stored with a network's LAN: a single filter, and a list with
 * an entry per `wlanId`. The routes get the LAN from `demandLan`, which creates missing filters,
 * so they can use both without a check. A change is stored first and then put into effect by
 * `applyMacFilters`.
 */
import { lanOfNetwork, networkOf } from '../cloudWorld';
import { applyMacFilters } from '../macFilter';
import { Refusal, route, type SimulatedCloudRequest } from '../routes';
import type { Doc } from '../world';

const GROUP = '/service/api/ovra/conf/group/:groupId';

/** Returns the id of a network's only template. */
const templateIdOf = (groupId: unknown) => Number(groupId) + 500000;

const demandLan = (request: SimulatedCloudRequest) => {
  const lan = lanOfNetwork(request.world, networkOf(request, request.params.groupId).lnid);
  if (!lan) throw new Refusal(4004, 'The network has no devices');
  lan.documents.wirelessMacFilter ??= { type: 'deny', macList: [] };
  lan.documents.ssidMacFilter ??= { list: [] };
  return lan;
};

/**
 * A field missing from the body falls back to its default, so a request without `macList` empties
 * the list.
 */
const sentFilterOf = ({ body }: SimulatedCloudRequest): Doc => ({
  type: body.type ?? 'deny',
  macList: body.macList ?? [],
});

/** A filter as the cloud shows it, with MAC addresses in lower case. */
const shownFilterOf = (filter: Doc): Doc => ({
  ...filter,
  macList: filter.macList.map((entry: Doc) => ({ ...entry, mac: `${entry.mac}`.toLowerCase() })),
});

// Lower case is made on copies for the reply; the stored entries keep the case in which they were
// sent.
route('GET', `${GROUP}/mac_filter`, (request) => ({
  info: shownFilterOf(demandLan(request).documents.wirelessMacFilter),
}));
route('PUT', `${GROUP}/mac_filter`, (request) => {
  const lan = demandLan(request);
  Object.assign(lan.documents.wirelessMacFilter, sentFilterOf(request));
  applyMacFilters(request.world, lan);
  return {};
});

route('GET', `${GROUP}/wlan_mac_filter`, (request) => ({
  data: demandLan(request).documents.ssidMacFilter.list.map((entry: Doc) => ({
    ...entry,
    templateId: templateIdOf(request.params.groupId),
  })),
}));
route('PUT', `${GROUP}/conf_template/:templateId/wlan_mac_filter`, (request) => {
  const { groupId, templateId } = request.params;
  // The template must belong to the group in the path: group 12 accepts only 500012.
  if (Number(templateId) !== templateIdOf(groupId)) throw new Refusal(5, 'The template does not exist');
  const lan = demandLan(request);
  const { ssidMacFilter } = lan.documents;
  // The entry of this Wi-Fi is taken out and added anew at the end, so there is one per `wlanId`,
  // whether sent as a number or as text.
  const otherFilters = ssidMacFilter.list.filter((entry: Doc) => `${entry.wlanId}` !== `${request.body.wlanId}`);
  ssidMacFilter.list = [...otherFilters, { wlanId: request.body.wlanId, ...sentFilterOf(request) }];
  applyMacFilters(request.world, lan);
  return {};
});
