import { mayWrite, networkOf } from '../cloudWorld';
import { type CloudAsk, Refusal, route } from '../routes';
import type { Doc, Network } from '../world';

// The login page for guests, for each SSID.

const zonesOf = (ask: CloudAsk, groupId: unknown): { network: Network; zones: Record<string, Doc> } => {
  const network = networkOf(ask, groupId);
  const tenant = ask.world.tenants.find(({ id }) => id === network.tenantId);
  if (!tenant || ask.query.tenant_name !== tenant.name || Number(ask.query.tenant_id) !== tenant.id)
    throw new Refusal(19, 'Another tenant');
  network.documents.portal ??= {};
  return { network, zones: network.documents.portal };
};

route('GET', '/service/api/portal/ssid', (ask) => {
  const { zones } = zonesOf(ask, ask.query.group_id);
  return { zonePo: zones[ask.query.wlan_id ?? ''] ?? { seamless: 2, portalId: '', zoneId: '' } };
});

route('POST', '/service/api/portal/ssid', (ask) => {
  const { groupId, wlanId, ssid, seamless, portalId, zoneId } = ask.body;
  const { network, zones } = zonesOf(ask, groupId);
  mayWrite(ask, network);
  if (!ssid) throw new Refusal(3, 'The Wi-Fi is missing');
  zones[wlanId] = { ssid, seamless, portalId, zoneId };
  return {};
});
