import { lanOfNetwork, mayWrite, networkOf, onlineDevice } from '../cloudWorld';
import { setWireless } from '../device/config';
import { type CloudAsk, Refusal, route } from '../routes';
import type { Doc, Network } from '../world';

// A network's Wi-Fis, in its only template or its access controller. The template's id is the group id plus 500000.

const TEMPLATE = '/service/api/conf/template/:templateId';
const CONTROLLER = '/service/api/ac/:sn';

const ofTemplate = (ask: CloudAsk) => networkOf(ask, Number(ask.params.templateId) - 500000);
const ofController = (ask: CloudAsk) => {
  const { networkId } = onlineDevice(ask, ask.params.sn);
  const network = ask.world.networks.find(({ lnid }) => lnid === networkId);
  return networkOf(ask, network?.groupId);
};

const placeOf = (ask: CloudAsk, network: Network) => {
  const lan = lanOfNetwork(ask.world, network.lnid);
  if (!lan) throw new Refusal(4004, 'The network has no devices');
  const ssidList: Doc[] = structuredClone(lan.documents.wireless?.ssidList ?? []);
  const write = () => {
    mayWrite(ask, network);
    setWireless(ask.world, lan, { ...lan.documents.wireless, ssidList });
    return {};
  };
  return { ssidList, write };
};

/** Returns an SSID with its id. An added SSID has an id of its own, even if it takes the place of a deleted one. */
const withId = (ssid: Doc) => ({ ppskEnable: 'false', id: Number(ssid.wlanId) + 9000, ...ssid });

for (const [path, networkAt] of [
  [TEMPLATE, ofTemplate],
  [CONTROLLER, ofController],
] as const) {
  route('GET', `${path}/ssids`, (ask) => ({ ssidList: placeOf(ask, networkAt(ask)).ssidList.map(withId) }));
  route('POST', `${path}/ssid`, (ask) => {
    const { ssidList, write } = placeOf(ask, networkAt(ask));
    const { wlanId } = ask.body;
    if (!wlanId || ssidList.some((one) => `${one.wlanId}` === `${wlanId}`)) throw new Refusal(3, 'The number is taken');
    ssidList.push({ enable: 'true', ...ask.body, id: 20000 + ask.world.nextId() });
    return write();
  });
  const known = (ask: CloudAsk) => {
    const place = placeOf(ask, networkAt(ask));
    const at = place.ssidList.findIndex((one) => `${withId(one).id}` === ask.params.id);
    if (at < 0) throw new Refusal(4004, 'The Wi-Fi does not exist');
    return { ...place, at };
  };
  route('PUT', `${path}/ssid/:id`, (ask) => {
    const { ssidList, write, at } = known(ask);
    const { id, ...changes } = ask.body;
    ssidList[at] = { ...ssidList[at], ...changes };
    return write();
  });
  route('DELETE', `${path}/ssid/:id`, (ask) => {
    const { ssidList, write, at } = known(ask);
    ssidList.splice(at, 1);
    return write();
  });
}

route('GET', '/service/api/conf/group/:groupId/wifi_templates', (ask) => ({
  tempList: [{ id: 500000 + networkOf(ask, ask.params.groupId).groupId }],
}));
route('GET', `${TEMPLATE}/wlan_ids`, (ask) => ({
  wlanIds: placeOf(ask, ofTemplate(ask))
    .ssidList.map(({ wlanId }) => wlanId)
    .join(),
}));
