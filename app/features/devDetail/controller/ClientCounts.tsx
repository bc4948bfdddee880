/*
 * Reads two figures of a controller in the network's tenant, and passes them with their labels to
 * the block that shows them.
 */
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { type CloudRequest, cloudCall, route } from '#/services/cloud/cloudCall';
import { callInTenant } from '#/services/cloud/tenants';
import { ClientCountBlock } from '../cloud';
import type { DevicePage } from '../common/devicePage';
import { deviceKey } from '../common/useDevice';

const getClientCount = cloudCall(
  (sn: string): CloudRequest<{ totalUsers: number; activeUsers: number }> => ({
    method: 'GET',
    route: route`/logbiz/api/ac/sta/current/count?sn=${sn}&access_token=`,
    timeout: 8000,
  }),
);

/** How many clients a controller knows, and how many of them are online. */
export function ClientCounts({ page }: { page: DevicePage }) {
  const t = I18n.t;
  // The key begins with the device's key, so the invalidation after a restart covers the counts as
  // well.
  const { data } = useRead([...deviceKey(page), 'clientCount'], () =>
    callInTenant(page.network, () => getClientCount(page.item.serialNumber)),
  );
  // Until there is an answer both values are undefined, which differs from a count of 0.
  return (
    <ClientCountBlock
      counts={[
        { label: t('devDetailIntl.totalUserLabel'), value: data?.totalUsers },
        { label: t('devDetailIntl.activeUserLabel'), value: data?.activeUsers },
      ]}
    />
  );
}
