/*
 * Registers the routes that serve the application's banners, agreement texts and pictures, and
 * those that keep small records for it. Most handlers build their answer anew from constants and
 * the request's language or origin. What has to outlast a request lies in two places:
 * `world.documents` holds the scene records and the networks left unsynchronized, and
 * `account.documents` holds the user's consent. Saving and reading are separate routes, which meet
 * only through the key under which a record is stored.
 */
import { speaksChinese } from '../chinese';
import { Answer, route, type SimulatedCloudRequest } from '../routes';
import { sayTo } from '../webPage';
import type { Doc } from '../world';
import { agreementFor, policyFor } from './agreements';

// What the cloud's editors write, and what the application stores. These services identify the user by `userFlag`.

/** These services answer with `status_code` and `status_msg`. */
const successWith = (fields: Doc = {}) => ({ status_code: 0, status_msg: '', ...fields });

/**
 * The empty `url` is a default. The home editions spread this object and then put their own
 * address over it.
 */
const makeBanner = (index: number, title: string, img: string) => ({ index, title, img, url: '', openMode: 'none' });

// `apilist` carries an absolute address built from the request's `origin`, so it follows the host
// that was asked, whereas the addresses under `list` are relative.
route(
  'POST',
  '/ovraapp/app2/appHomeInfo',
  ({ origin }) =>
    successWith({
      banners: [
        makeBanner(1, 'Plan a hotel network', '/pictures/hotel.svg'),
        makeBanner(2, 'Bridge cameras without cables', '/pictures/bridge.svg'),
      ],
      knowledge: [],
      product: [],
      schlib: [],
      weeklyImgs: [],
      schlibsv2: [],
      openningImgs: [],
      guideImgs: [],
      firstScreenPage: {},
      userCenters2: {
        apilist: [{ key: 'countApi', url: `${origin}/cloud4/market/counters` }],
        list: [
          { key: 'managerCustomerCount', title: 'My customers', unit: '', url: '/#/customers', role: 'customer' },
          { key: 'customerCount', title: 'All customers', unit: '', url: '/#/customers', role: 'customer' },
          { key: 'totalSales', title: 'Sales', unit: 'k', url: '/#/sales', role: 'sales' },
          { key: 'memberCount', title: 'Staff', unit: '', url: '/#/staff', role: 'staff' },
        ],
      },
      userControl: {},
      upgradeControl: {},
      schemeCenter: {},
      productIndex: {},
    }),
  { open: true },
);
/** The banners of the home editions: name, English and Chinese text. */
const homeBanners = [
  ['rooms', 'Wi-Fi in every room', '每个房间都有好 Wi-Fi'],
  ['evening', 'Quiet evenings', '孩子按时睡，全家都安心'],
] as const;
route(
  'POST',
  '/ovraapp/tamvelo/homeInfo',
  (request) => ({
    banners: {
      list: homeBanners.map(([name, english, chinese], index) => {
        // The chosen text is used twice: as the banner's title and, in the picture's address, as
        // the words that the picture route draws.
        const title = speaksChinese(request) ? chinese : english;
        // `url` has to come after the spread, or the empty one would win.
        return {
          ...makeBanner(index + 1, title, `/pictures/${name}.svg?title=${title}`),
          url: `/admin/config/${name}`,
        };
      }),
    },
    upgradeControl: {},
  }),
  { open: true },
);
route('GET', '/ovraapp/integral', () => ({ data: { score: 120 } }), { open: true });

/** Draws a picture for any name. `title` is the text on it. */
route(
  'GET',
  '/pictures/:name',
  ({ params, query }) => {
    // Without `<` and `&` the title can't open a tag or an entity inside the SVG text: "A<b"
    // becomes "Ab". A missing title leaves the picture without words.
    const words = `${query.title ?? ''}`.replace(/[<&]/g, '');
    // The sum of the character codes picks the colour, so a name gets the same one at each
    // request: "abcd" gives 97 + 98 + 99 + 100 = 394, and 394 % 360 = 34. Background, lines and
    // text share this hue and differ in saturation or lightness.
    const hue = [...(params.name ?? '')].reduce((sum, sign) => sum + sign.charCodeAt(0), 0) % 360;
    const picture = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 600 240"><rect width="600" height="240" fill="hsl(${hue} 60% 88%)"/><g fill="none" stroke="hsl(${hue} 55% 45%)" stroke-width="8"><circle cx="300" cy="150" r="14"/><path d="M240 110a85 85 0 0 1 120 0M200 70a140 140 0 0 1 200 0"/></g><text x="300" y="205" text-anchor="middle" font-family="Roboto,Arial,sans-serif" font-size="30" font-weight="700" fill="hsl(${hue} 55% 25%)">${words}</text></svg>`;
    return new Answer(picture, 200, { 'content-type': 'image/svg+xml' });
  },
  { open: true },
);

// A network's scene record, kept for each user.
const sceneRecordsIn = ({ world }: SimulatedCloudRequest): Record<string, string> => {
  // Creates the collection at first use. Both scene routes work on this same object, so a saved
  // record is there for the next reading.
  world.documents.scenes ??= {};
  return world.documents.scenes;
};
route(
  'POST',
  '/ovraapp/app2/sceneConfig/getConfig',
  (request) => {
    // User and network together form the key, joined by a space: user "u7" and network "42" give
    // "u7 42".
    const config = sceneRecordsIn(request)[`${request.body.userFlag} ${request.body.lnid}`];
    // A stored record is returned both parsed and as the original text; without one, `data` is
    // null.
    return successWith(config ? { data: JSON.parse(config), config } : { data: null });
  },
  { open: true },
);
route(
  'POST',
  '/ovraapp/app2/sceneConfig/upsertConfig',
  (request) => {
    const { userFlag, config = '{}' } = request.body;
    // Here the network's id comes from inside the config text, while reading takes it from the
    // body, so both must name the same `lnid`. Text that is no JSON throws before anything is
    // stored.
    sceneRecordsIn(request)[`${userFlag} ${JSON.parse(config).lnid}`] = config;
    return successWith();
  },
  { open: true },
);
route('POST', '/ovraapp/app2/moduleConfig/getConfig', () => successWith({ data: {} }), { open: true });

route(
  'POST',
  '/ovraapp/app2/agreement',
  (request) => {
    const say = sayTo(request);
    return {
      title: say('User agreement', '用户协议'),
      yinsizhengce: policyFor(say).text,
      yonghuxieyi: agreementFor(say).text,
      data: { list: [] },
    };
  },
  { open: true },
);
// An account that has not answered yet counts as having agreed. A stored `false` stays, because
// `??` replaces only null and undefined.
route('GET', '/service/api/agreement/latest_version/status', ({ account }) => ({
  data: { agree: account.documents.agreed ?? true, version: '1.2' },
}));
route(
  'GET',
  '/service/api/agreement_no_auth/content/latest_version',
  (request) => ({ data: { content: agreementFor(sayTo(request)).text, version: '1.2' } }),
  {
    open: true,
  },
);
// The query holds text, so only exactly "true" is consent; a missing value is stored as `false`.
route('POST', '/service/api/agreement/action/assign', ({ account, query }) => {
  account.documents.agreed = query.agree === 'true';
  return {};
});

// Networks that were not yet in the cloud when the user signed out.
route(
  'POST',
  '/ovraapp/syncerror/save',
  ({ world, body }) => {
    // The other accounts' entries are copied first, then this account's list replaces its earlier
    // one. A missing description empties it.
    world.documents.syncErrors = {
      ...world.documents.syncErrors,
      [body.accountId]: JSON.parse(body.networkDescription ?? '[]'),
    };
    return {};
  },
  { open: true },
);
// Looks up by `userFlag` what was saved under `accountId`, so the two must be equal. An unknown
// user gets an empty list.
route('GET', '/networks/syncerror', ({ world, query }) => ({
  syncerrnet: world.documents.syncErrors?.[query.userFlag ?? ''] ?? [],
}));

route('POST', '/app/wifi/url', () => ({ fake: true, url: '' }), { open: true });
for (const path of ['/ovraapp/operation/devtest', '/ovraapp/operation/devfind', '/admin/config/diagnose']) {
  route('POST', path, () => ({}), { open: true });
}
route('POST', '/service/api/cloudapp/operation/add', () => ({}), { open: true });

const modelsByClass: Record<string, string[]> = {
  AP: ['KIV20', 'KIV40', 'KIV60', 'HUX30'],
  SWITCH: ['LQ5-P', 'LQ10-P', 'LQ18-P', 'LQ26-P'],
  GATEWAY: ['VU31', 'VU32', 'VU50-P'],
};

// "SWITCH" gives four rows, the first with `deviceModel` "LQ5-P". A missing class gives an empty
// list rather than a refusal.
route(
  'GET',
  '/service/api/ovraapp/model/list',
  ({ query }) => ({ list: (modelsByClass[query.device_class ?? ''] ?? []).map((deviceModel) => ({ deviceModel })) }),
  { open: true },
);
