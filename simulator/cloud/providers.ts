/*
 * Finds an open account by its phone number and returns number and name, or refuses with 7001.
 */
import { Refusal, route } from '../routes';

/** Finds a service provider by his phone number. */
route(
  'GET',
  '/bind/provider/check',
  ({ world, query }) => {
    // Closed accounts are passed over, so a number used again finds the open one.
    const provider = world.accounts.find(({ phone, closed }) => phone !== '' && phone === query.phone && !closed);
    if (!provider) throw new Refusal(7001, 'No service provider has this number');
    return { data: { phone: provider.phone, fullName: provider.name } };
  },
  { open: true },
);
