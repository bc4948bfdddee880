/*
 * Answers with the online state of one device, looked up by serial number across the whole world
 * and then followed to its network and tenant.
 */
import { onlineStatusOf } from '../cloudWorld';
import { Refusal, route } from '../routes';

/** Tells whether a device is online. Refuses if it belongs to another account. */
route('GET', '/ovraapp/bridge/status', (request) => {
  const { world, query, account } = request;
  const device = world.devices.find(({ serialNumber }) => serialNumber === query.sn);
  const network = device && world.networks.find(({ lnid }) => lnid === device.networkId);
  const tenant = world.tenants.find(({ id }) => id === network?.tenantId);
  // Only a known tenant can refuse. An unknown device, or one without a network, passes and is
  // reported as 0.
  if (tenant && !tenant.memberIds.includes(account.id)) {
    const owner = world.accounts.find(({ id }) => id === tenant.ownerId);
    throw new Refusal(4018, 'The device belongs to another account', { accountInfo: owner?.account ?? '' });
  }
  return { online: device && onlineStatusOf(world, device) === 'ON' ? 1 : 0 };
});
