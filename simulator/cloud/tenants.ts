/*
 * Lists the tenants that an account may work in and records which one it has chosen. Both routes
 * ask `mayEnter`, so a tenant listed as shared can also be switched to.
 */
import { mayEnter, NO_RIGHT } from '../cloudWorld';
import { Refusal, route } from '../routes';

/** The user's own tenants, then those from which a network was shared with him. */
route('GET', '/service/api/org/account/tenants', ({ world, account }) => {
  const ownTenants = world.tenants.filter(({ memberIds }) => memberIds.includes(account.id));
  // Leaving out the own tenants first keeps one that passes both tests from being listed twice.
  const otherTenants = world.tenants.filter(
    (tenant) => !ownTenants.includes(tenant) && mayEnter(world, account, tenant.id),
  );
  const row = (shared: boolean) => (tenant: (typeof ownTenants)[number]) => ({
    id: tenant.id,
    name: tenant.name,
    userType: shared ? 'SHARE' : tenant.userType,
    ovraParentGroupId: `${tenant.ovraParentGroupId}`,
  });
  return { list: [...ownTenants.map(row(false)), ...otherTenants.map(row(true))] };
});

route('GET', '/service/api/org/account/switch/:id', ({ world, account, key, params }) => {
  const id = Number(params.id);
  if (!mayEnter(world, account, id)) throw new Refusal(NO_RIGHT, 'No permission for this tenant');
  // The choice is kept under the request's key, so another key of the same account keeps its own
  // tenant.
  account.tenants.set(key, id);
  return {};
});
