/*
 * Answers two lookups from fixed data: the distributors that serve a country, and the sales staff
 * of a distributor.
 */
import { route } from '../routes';

// Distributors by country, and their sales staff.

const vads = [
  { companyCode: 'V1001', companyName: 'Meridian Distribution', countries: ['ID', 'TH', 'VN', 'DE'] },
  { companyCode: 'V1002', companyName: 'Harbour Networks', countries: ['ID', 'GB', 'ES'] },
];

// The country 'GB' gives V1002 alone, and 'ID' gives both. An unlisted country gives an empty
// list, not an error.
route(
  'POST',
  '/partner/api/vad',
  ({ body }) => ({
    data: vads
      .filter(({ countries }) => countries.includes(body.countryCode))
      .map(({ companyCode, companyName }) => ({ companyCode, companyName })),
  }),
  { open: true },
);

route(
  'POST',
  '/partner/api/vad/sales',
  ({ body }) => ({
    data: body.companyCode === 'V1001' ? [{ userId: 'rina@example.com', userName: 'Rina Hartono' }] : [],
  }),
  { open: true },
);
