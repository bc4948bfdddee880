import { mayEnter, NO_RIGHT } from '../cloudWorld';
import { Refusal, route } from '../routes';

/** The user's own tenants, then those from which a network was shared with him. */
route('GET', '/service/api/org/account/tenants', ({ world, account }) => {
  const own = world.tenants.filter(({ memberIds }) => memberIds.includes(account.id));
  const others = world.tenants.filter((tenant) => !own.includes(tenant) && mayEnter(world, account, tenant.id));
  const row = (shared: boolean) => (tenant: (typeof own)[number]) => ({
    id: tenant.id,
    name: tenant.name,
    userType: shared ? 'SHARE' : tenant.userType,
    ovraParentGroupId: `${tenant.ovraParentGroupId}`,
  });
  return { list: [...own.map(row(false)), ...others.map(row(true))] };
});

route('GET', '/service/api/org/account/switch/:id', ({ world, account, key, params }) => {
  const id = Number(params.id);
  if (!mayEnter(world, account, id)) throw new Refusal(NO_RIGHT, 'No permission for this tenant');
  account.tenants.set(key, id);
  return {};
});
