import { demandWriting, networkOf } from '../cloudWorld';
import { Refusal, route, type SimulatedCloudRequest } from '../routes';
import type { Doc, Network } from '../world';

// The login page for guests, for each SSID.

const zonesOf = (
  request: SimulatedCloudRequest,
  groupId: unknown,
): { network: Network; zones: Record<string, Doc> } => {
  const network = networkOf(request, groupId);
  const tenant = request.world.tenants.find(({ id }) => id === network.tenantId);
  if (!tenant || request.query.tenant_name !== tenant.name || Number(request.query.tenant_id) !== tenant.id)
    throw new Refusal(19, 'Another tenant');
  network.documents.portal ??= {};
  return { network, zones: network.documents.portal };
};

route('GET', '/service/api/portal/ssid', (request) => {
  const { zones } = zonesOf(request, request.query.group_id);
  return { zonePo: zones[request.query.wlan_id ?? ''] ?? { seamless: 2, portalId: '', zoneId: '' } };
});

route('POST', '/service/api/portal/ssid', (request) => {
  const { groupId, wlanId, ssid, seamless, portalId, zoneId } = request.body;
  const { network, zones } = zonesOf(request, groupId);
  demandWriting(request, network);
  if (!ssid) throw new Refusal(3, 'The Wi-Fi is missing');
  zones[wlanId] = { ssid, seamless, portalId, zoneId };
  return {};
});
