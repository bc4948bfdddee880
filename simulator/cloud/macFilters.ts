import { lanOfNetwork, networkOf } from '../cloudWorld';
import { applyMacFilters } from '../macFilter';
import { type CloudAsk, Refusal, route } from '../routes';
import type { Doc } from '../world';

const GROUP = '/service/api/ovra/conf/group/:groupId';

/** Returns the id of a network's only template. */
const templateOf = (groupId: unknown) => Number(groupId) + 500000;

const placeOf = (ask: CloudAsk) => {
  const lan = lanOfNetwork(ask.world, networkOf(ask, ask.params.groupId).lnid);
  if (!lan) throw new Refusal(4004, 'The network has no devices');
  lan.documents.wirelessMacFilter ??= { type: 'deny', macList: [] };
  lan.documents.ssidMacFilter ??= { list: [] };
  return lan;
};

const given = ({ body }: CloudAsk): Doc => ({ type: body.type ?? 'deny', macList: body.macList ?? [] });

/** A filter as the cloud shows it, with MAC addresses in lower case. */
const shown = (filter: Doc): Doc => ({
  ...filter,
  macList: filter.macList.map((one: Doc) => ({ ...one, mac: `${one.mac}`.toLowerCase() })),
});

route('GET', `${GROUP}/mac_filter`, (ask) => ({ info: shown(placeOf(ask).documents.wirelessMacFilter) }));
route('PUT', `${GROUP}/mac_filter`, (ask) => {
  const lan = placeOf(ask);
  Object.assign(lan.documents.wirelessMacFilter, given(ask));
  applyMacFilters(ask.world, lan);
  return {};
});

route('GET', `${GROUP}/wlan_mac_filter`, (ask) => ({
  data: placeOf(ask).documents.ssidMacFilter.list.map((one: Doc) => ({
    ...one,
    templateId: templateOf(ask.params.groupId),
  })),
}));
route('PUT', `${GROUP}/conf_template/:templateId/wlan_mac_filter`, (ask) => {
  const { groupId, templateId } = ask.params;
  if (Number(templateId) !== templateOf(groupId)) throw new Refusal(5, 'The template does not exist');
  const lan = placeOf(ask);
  const { ssidMacFilter } = lan.documents;
  const others = ssidMacFilter.list.filter((one: Doc) => `${one.wlanId}` !== `${ask.body.wlanId}`);
  ssidMacFilter.list = [...others, { wlanId: ask.body.wlanId, ...given(ask) }];
  applyMacFilters(ask.world, lan);
  return {};
});
