import { pageOf } from '../cloudWorld';
import { drawPicture } from '../drawnPicture';
import { devicesFor, priceOf } from '../quoteDevices';
import { Answer, Refusal, route, type SimulatedCloudRequest } from '../routes';
import { DAY } from '../site/make';
import { makeSpreadsheet } from '../spreadsheet';
import { html, list, row, sayTo, webPage } from '../webPage';
import type { Account, Doc, World } from '../world';

// Quotes: the cloud chooses devices and prices for a place, and keeps them for the user.

const open = { open: true };

/** `owner`: the account's id, or the phone's if the user was not signed in. */
type Quote = { owner: number | string; time: number; scheme: Doc };

const quotesIn = (world: World): Quote[] => {
  world.documents.quotes ??= [];
  return world.documents.quotes;
};

const makeRoom = (name: string, number: number, staNumber: number, wall = false) => ({
  ...{ name, number, staNumber, reservePortNum: wall ? 1 : 0 },
  ...{ isSupportWallAp: wall ? 1 : 0, isDoubleFrequencyFirst: wall ? 0 : 2 },
});

/** The rooms of a medium-sized place, by scene. */
const roomsByScene: Record<string, Doc[]> = {
  酒店: [makeRoom('Guest rooms', 24, 2, true), makeRoom('Lobby', 1, 30)],
  办公: [makeRoom('Open-plan office', 1, 60), makeRoom('Meeting rooms', 2, 10)],
  别墅或大平层: [makeRoom('Living room', 1, 6), makeRoom('Bedrooms', 4, 2, true)],
  餐厅或门店: [makeRoom('Dining room', 1, 60), makeRoom('Private rooms', 4, 8, true)],
  足浴或洗浴: [makeRoom('Treatment rooms', 12, 3, true), makeRoom('Lobby', 1, 20)],
};

const sizeFactorOf = (grade: string) => (/budget|team|flat|small|经济|团队|平层|小/i.test(grade) ? 0.5 : 1);

const featuresIn = (isChinese: boolean) => ({
  wirelessSchemeFeatures: isChinese
    ? '每个房间信号稳定，漫游不断线。'
    : 'Even Wi-Fi in every room, without a break between them.',
  switchSchemeFeatures: isChinese ? '网线供电，无需另拉电源。' : 'Power over the network cables, no sockets needed.',
  gatewaySchemeFeatures: isChinese
    ? '上网、访客与办公网络分开管理。'
    : 'Guests and staff apart, all looked after from the phone.',
});

/** Returns the user, or undefined without a login key. Throws if the key has expired. */
const userOf = ({ world, key }: SimulatedCloudRequest): Account | undefined => {
  if (!key) return undefined;
  const account = world.accounts.find(({ keys }) => (keys.get(key) ?? 0) > world.clock.now());
  if (!account) throw new Refusal(2, 'access key missing');
  return account;
};

/** Returns the id of a new quote, and its links for the customer. */
const makeLinks = ({ world, origin }: SimulatedCloudRequest) => {
  const schemeId = `${world.nextId()}`;
  return {
    schemeId,
    shareUrl: `${origin}/pages/quotes/${schemeId}`,
    xlsShareUrl: `${origin}/cloud4/quotes/${schemeId}.xlsx`,
  };
};

/** Makes a quote, and keeps it unless no devices fit the needs. */
const createQuote = (
  request: SimulatedCloudRequest,
  owner: Quote['owner'],
  scheme: Doc,
  needs: Doc,
  time = request.world.clock.now(),
) => {
  const names = (needs.aps?.rooms ?? []).map(({ name }: Doc) => name);
  const isChinese = /[\u4e00-\u9fff]/.test([scheme.projectName, ...names].join());
  const devices = devicesFor(needs, isChinese);
  const quote: Quote = { owner, time, scheme: { ...scheme, devices, ...featuresIn(isChinese), ...makeLinks(request) } };
  if (devices.length) quotesIn(request.world).unshift(quote);
  return quote;
};

/** Gives the installer and his colleague two older quotes, once. */
const addExamples = (request: SimulatedCloudRequest, account: Account) => {
  const hasExamples = /^(installer|colleague)@example\.com$/.test(account.account);
  if (!hasExamples || account.documents.hasQuotes) return;
  account.documents.hasQuotes = true;
  const add = (projectName: string, sceneType: string, ageInDays: number) => {
    const needs = { aps: { rooms: roomsByScene[sceneType] } };
    const time = request.world.clock.now() - ageInDays * DAY;
    createQuote(request, account.id, { projectName, sceneType }, needs, time);
  };
  add('Office-floor-60-desks', '办公', 6);
  add('Harbor-hotel-24-rooms', '酒店', 3);
};

/**
 * Returns the user's quotes, newest first; without a login those that were made on his phone. `staId` is the phone's
 * id.
 */
const quotesOf = (request: SimulatedCloudRequest): Quote[] => {
  const account = userOf(request);
  const { staId } = request.body;
  const quotes = quotesIn(request.world);
  if (account) {
    // Quotes made on this phone before the login now belong to the account.
    for (const quote of quotes) if (staId && quote.owner === staId) quote.owner = account.id;
    addExamples(request, account);
  }
  const owner = account?.id ?? staId;
  return quotes.filter((quote) => owner && quote.owner === owner);
};

/** Returns the user's quote with this id. Throws if it doesn't exist. */
const demandQuote = (request: SimulatedCloudRequest, id: unknown): Quote => {
  const quote = quotesOf(request).find(({ scheme }) => `${scheme.schemeId}` === `${id}`);
  if (!quote) throw new Refusal(404, 'The scheme does not exist');
  return quote;
};

const WITHHELD = -1;

/** A quote as the phone gets it: list prices only after a login, cost prices only with `withCost`. */
const shownQuoteOf = (request: SimulatedCloudRequest, { scheme }: Quote, withCost = false): Doc => {
  const isSignedIn = !!userOf(request);
  const devices = scheme.devices.map((row: Doc) => ({
    ...row,
    marketPrice: isSignedIn ? row.marketPrice : WITHHELD,
    channelPrice: withCost ? row.channelPrice : WITHHELD,
  }));
  return { ...scheme, devices };
};

const dateTextOf = (time: number) => new Date(time).toLocaleString('sv-SE').slice(0, 16);

const SAVED = '/cauthscheme/scheme';

route(
  'POST',
  `${SAVED}/list`,
  (request) => {
    const list = quotesOf(request).map(({ time, scheme }) => ({
      ...{ schemeId: scheme.schemeId, projectName: scheme.projectName, createTime: dateTextOf(time) },
      ...{ sceneType: scheme.sceneType, shareUrl: scheme.shareUrl },
    }));
    return { list: pageOf(list, request.query, 10), count: list.length };
  },
  open,
);

route(
  'POST',
  `${SAVED}/get`,
  (request) => ({ data: shownQuoteOf(request, demandQuote(request, request.body.id)) }),
  open,
);

route(
  'POST',
  `${SAVED}/copy`,
  (request) => {
    const { owner, scheme } = demandQuote(request, request.body.id);
    const copy = { ...structuredClone(scheme), ...makeLinks(request) };
    quotesIn(request.world).unshift({ owner, time: request.world.clock.now(), scheme: copy });
    return {};
  },
  open,
);

route(
  'POST',
  `${SAVED}/delete`,
  (request) => {
    const quotes = quotesIn(request.world);
    quotes.splice(quotes.indexOf(demandQuote(request, request.body.id)), 1);
    return {};
  },
  open,
);

/** Only users whose name was checked get cost prices: all without the document `realNameUnchecked`. */
route(
  'POST',
  `${SAVED}/realPrice`,
  (request) => {
    const quote = demandQuote(request, request.body.id);
    const account = userOf(request);
    const isChecked = !!account && !account.documents.realNameUnchecked;
    return { data: { isChecked, ...(isChecked && { realPriceResult: shownQuoteOf(request, quote, true) }) } };
  },
  open,
);

/** Answers a request for a new quote: chooses devices for the rooms in `needs`, and returns them with their prices. */
const answerNewQuote = (request: SimulatedCloudRequest, scheme: Doc, needs: Doc) => {
  const owner = userOf(request)?.id ?? request.body.staId;
  if (!owner || !needs.aps?.rooms?.length) return { status_code: 1, satus_msg: 'Nothing to calculate' };
  const { projectName, isShowPrice } = request.body;
  const scenes = Object.keys(roomsByScene);
  const sceneId = scenes.includes(scheme.sceneType) ? scenes.indexOf(scheme.sceneType) : scenes.length;
  return {
    status_code: 0,
    ...shownQuoteOf(request, createQuote(request, owner, { projectName, isShowPrice, sceneId, ...scheme }, needs)),
  };
};

route(
  'POST',
  '/ovraapp/scheme/calculatorV4',
  (request) => answerNewQuote(request, { sceneType: request.body.sceneType }, request.body.sceneReq ?? {}),
  open,
);

route(
  'POST',
  '/ovraapp/scheme/getClassicSchemeV4',
  (request) => {
    const { scene, grade = '' } = request.body;
    const size = sizeFactorOf(grade);
    const rooms = roomsByScene[scene]?.map((entry) => ({ ...entry, number: Math.ceil(entry.number * size) }));
    return answerNewQuote(request, { sceneType: scene }, { aps: { rooms } });
  },
  open,
);

route(
  'POST',
  '/ovraapp/scheme/updateV4',
  (request) => {
    const quote = demandQuote(request, request.body.id);
    const editedScheme = JSON.parse(request.body.designResult);
    const before: Doc[] = quote.scheme.devices;
    // A withheld price comes back as it was sent. The former price stays.
    const devices = editedScheme.devices.map((row: Doc) => {
      const formerRow = before.find(({ index, model }) => index === row.index && model === row.model);
      const formerPrices: Doc = formerRow ?? priceOf(row.model) ?? {};
      const priceOrFormer = (name: string) => (Number(row[name]) === WITHHELD ? (formerPrices[name] ?? 0) : row[name]);
      return { ...row, marketPrice: priceOrFormer('marketPrice'), channelPrice: priceOrFormer('channelPrice') };
    });
    const { schemeId, xlsShareUrl } = quote.scheme;
    quote.scheme = { ...editedScheme, devices, schemeId };
    return { status_code: 0, satus_msg: '', id: schemeId, xsl_share_url: xlsShareUrl };
  },
  open,
);

// What the customer gets.

const rowsOf = (quote: Quote): Doc[] =>
  [...quote.scheme.devices, ...(quote.scheme.selfdefine_devices ?? [])].filter(({ selected }) => selected);

/** Returns the quote in the path of a customer's link. Throws if it doesn't exist. */
const demandPublicQuote = ({ world, params }: SimulatedCloudRequest): Quote => {
  const quote = quotesIn(world).find(({ scheme }) => `${scheme.schemeId}` === `${params.id}`.replace('.xlsx', ''));
  if (!quote) throw new Refusal(404, 'The scheme does not exist');
  return quote;
};

route(
  'GET',
  '/pages/quotes/:id',
  (request) => {
    const say = sayTo(request);
    const quote = demandPublicQuote(request);
    const name = quote.scheme.projectName;
    const rows = rowsOf(quote).map(({ type, model, num }) => row({ name: model, note: type, value: num }));
    return webPage(
      request,
      { title: name },
      html`<h1>${name}</h1>`,
      list(say('Devices', '设备清单'), rows, say('Nothing has been chosen yet.', '尚未选择设备。')),
    );
  },
  open,
);

route(
  'GET',
  '/quotes/:id',
  (request) => {
    const quote = demandPublicQuote(request);
    const isShown = quote.scheme.isShowPrice !== false;
    const hasFormulas = request.query.enableFormula === 'true';
    const rows = rowsOf(quote).map(({ type, model, num = 0, marketPrice }, index) => {
      const priceOrFormer = isShown ? Math.max(0, Number(marketPrice)) : 0;
      const value = num * priceOrFormer;
      return [type, model, num, priceOrFormer, hasFormulas ? { formula: `C${index + 2}*D${index + 2}`, value } : value];
    });
    return new Answer(makeSpreadsheet([['Device', 'Model', 'Number', 'Price', 'Total'], ...rows]), 200, {
      'content-type': 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
    });
  },
  open,
);

/** Draws a device: an access point as a disc, others as a box with ports. */
route(
  'GET',
  '/admin/resources/skin/default/images/weixin/deviceImg/:name',
  ({ params }) => {
    const isPoint = /^(KIV|HUX|AP)/.test(params.name ?? '');
    const shadeAccessPoint = (x: number, y: number) => {
      const distance = Math.hypot(x - 0.5, y - 0.5);
      return distance > 0.36 ? 255 : distance < 0.06 ? 120 : 214;
    };
    const shadeBox = (x: number, y: number) => {
      if (Math.abs(y - 0.5) > 0.14 || Math.abs(x - 0.5) > 0.44) return 255;
      return Math.abs(y - 0.53) < 0.05 && (x * 12) % 1 > 0.3 ? 70 : 160;
    };
    return new Answer(drawPicture(isPoint ? shadeAccessPoint : shadeBox), 200, { 'content-type': 'image/png' });
  },
  open,
);

route('POST', '/cauthscheme/demoScheme/getAppEntrance', () => ({ data: { title: 'Schemes' } }));
