/*
 * Supplies the user's page with mostly fixed sample data: counters, banner pictures drawn as SVG,
 * and a ranking. Only the member count comes from the world, and the banner texts and links depend
 * on the request. The home route names the pictures by path, so those paths must match the two
 * picture routes.
 */
import { companyOf } from '../companies';
import { Answer, route, type SimulatedCloudRequest } from '../routes';
import { sayTo } from '../webPage';

// What the user's own page shows beside the account itself: company, counters, banners, ranks.

export const countersOf = ({ world, account }: SimulatedCloudRequest) => ({
  managerCustomerCount: 18,
  customerCount: 64,
  totalSales: 126,
  memberCount: companyOf(world, account)?.members.length ?? 0,
});
route('GET', '/market/counters', (request) => ({ data: countersOf(request) }));

/** Banners are shown at any width, so their text is on the left. */
const drawBanner = (
  title: string,
  text: string,
  colour: string,
) => `<svg xmlns="http://www.w3.org/2000/svg" width="732" height="160">
<rect width="100%" height="100%" fill="${colour}"/><circle cx="100%" cy="40" r="130" fill="#fff" opacity=".14"/>
<circle cx="100%" cy="40" r="80" fill="#fff" opacity=".14"/><g fill="#fff" font-family="Roboto,Arial,sans-serif">
<text x="32" y="74" font-size="34" font-weight="700">${title}</text><text x="32" y="112" font-size="24">${text}</text></g></svg>`;
/**
 * Browsers show an SVG as a picture only if it arrives with this content type.
 */
const svg = { 'content-type': 'image/svg+xml' };
route(
  'GET',
  '/pictures/points.svg',
  (request) => {
    const say = sayTo(request);
    return new Answer(drawBanner(say('Points', '积分'), say('for every network', '建网即得'), '#B45F06'), 200, svg);
  },
  {
    open: true,
  },
);
route(
  'GET',
  '/pictures/news.svg',
  (request) =>
    new Answer(drawBanner('Wi-Fi 7', sayTo(request)('The new access points', '新一代 AP'), '#174DB5'), 200, svg),
  {
    open: true,
  },
);

// The entries aren't listed in the order of their `index`. A banner that leads nowhere has an
// empty `url` together with the mode 'none'.
route('POST', '/ovraapp/usercenter/home', ({ origin }) => ({
  banners: {
    displayMode: 'rotation',
    list: [
      { index: 2, title: 'Points for every network', img: '/pictures/points.svg', url: '', openMode: 'none' },
      {
        index: 1,
        title: 'New access points',
        img: '/pictures/news.svg',
        url: `${origin}/pages/news`,
        openMode: 'webview',
      },
    ],
  },
  notice: { list: [] },
}));

// The back office identifies users by phone number.
route('POST', '/user/realname', () => ({ bigZone: 'East' }), { open: true });
route('POST', '/publish/order', () => ({ found: true, rank: 4 }), { open: true });
// Ranks count from 1 in list order. A `limit` of 2 gives ranks 1 and 2; without one, all four rows
// are returned.
route(
  'POST',
  '/publish/board',
  ({ body }) => ({
    results: ['Lin Mei', 'Omar Haddad', 'Ana Costa', 'Tom Berg']
      .slice(0, body.limit)
      .map((name, index) => ({ name, rank: index + 1 })),
  }),
  { open: true },
);

route('GET', '/service/api/workshop/release/vadpublish/check', () => ({ enablePublish: true }), { open: true });
