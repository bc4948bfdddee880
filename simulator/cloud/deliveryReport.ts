import { devicesOf, dotted, mayWrite, networkOf } from '../cloudWorld';
import { commonTypeOf } from '../models';
import { drawReport } from '../reportFile';
import { Answer, Refusal, route, type SimulatedCloudRequest } from '../routes';
import type { Account, Doc, Network, World } from '../world';
import { risksOf } from './risks';

// The report that a customer gets when a network is finished: its contents and the PDF.

const at = '/service/api/delivery';

type Kept = { title: Doc; team: Doc[]; overview: Doc[]; details: Doc[]; cameras: Doc[] };
type Kind = Exclude<keyof Kept, 'title'>;

const ownRows = (rows: Doc[]) => rows.filter(({ addingMode }) => addingMode === 'MANUAL');

/** Renews the rows of the network's devices. Rows that the installer has added stay. */
const renew = (world: World, network: Network, kept: Kept) => {
  const devices = devicesOf(world, network);
  const models = [...new Set(devices.map(({ productClass }) => productClass))];
  const addingMode = 'AUTO';
  const overview = models.map((productClass) => {
    const same = devices.filter((device) => device.productClass === productClass);
    const productType = commonTypeOf(same[0]?.productType ?? '');
    return { id: `model-${productClass}`, productClass, productType, amount: same.length, remark: '', addingMode };
  });
  const details = devices.map((device) => ({
    id: `device-${device.serialNumber}`,
    sn: device.serialNumber,
    productClass: device.productClass,
    productType: commonTypeOf(device.productType),
    aliasName: device.hostName,
    mac: dotted(device.mac),
    localIp: device.ip,
    webName: 'admin',
    webPassword: device.password,
    telnetName: '',
    telnetPassword: '',
    addingMode,
  }));
  kept.overview = [...overview, ...ownRows(kept.overview)];
  kept.details = [...details, ...ownRows(kept.details)];
};

const keptOf = ({ world }: SimulatedCloudRequest, network: Network): Kept => {
  if (!network.documents.delivery) {
    const kept: Kept = { title: { id: world.nextId() }, team: [], overview: [], details: [], cameras: [] };
    renew(world, network, kept);
    network.documents.delivery = kept;
  }
  return network.documents.delivery;
};

const asked = ({ query, body }: SimulatedCloudRequest) => query.group_id ?? query.groupId ?? body.groupId;
const readable = (request: SimulatedCloudRequest) => keptOf(request, networkOf(request, asked(request)));
const writable = (request: SimulatedCloudRequest) =>
  keptOf(request, mayWrite(request, networkOf(request, asked(request))));

/** Replaces the fields that were sent. */
const merge = (record: Doc, changes: Doc) => {
  for (const [name, value] of Object.entries(changes)) if (value !== undefined) record[name] = value;
};

route('GET', `${at}/title/info`, (request) => ({ data: readable(request).title }));
route('PUT', `${at}/title/info`, (request) => {
  merge(writable(request).title, request.body);
  return {};
});

const rows = (kind: Kind, path: string) =>
  route('GET', `${at}/${path}`, (request) => ({ list: readable(request)[kind] }));
rows('team', 'team/info');
rows('overview', 'device/overview');
rows('details', 'device/details');
rows('cameras', 'cctv/overview');

const adding = (kind: Kind, path: string, needed: string, mode?: string) =>
  route('POST', `${at}/${path}`, (request) => {
    const { groupId: _, ...row } = request.body;
    if (!row[needed]) throw new Refusal(400, `${needed} is missing`);
    writable(request)[kind].push({ ...row, id: request.world.nextId(), ...(mode && { addingMode: mode }) });
    return {};
  });
adding('team', 'team/info', 'username');
adding('overview', 'device/overview/add', 'productClass', 'MANUAL');
adding('details', 'device/detail/add', 'sn', 'MANUAL');

const removing = (kind: Kind, path: string) =>
  route('DELETE', `${at}/${path}`, (request) => {
    const kept = writable(request);
    const row = kept[kind].find(({ id }) => `${id}` === request.query.id);
    if (!row) throw new Refusal(404, 'There is no such row');
    if (row.addingMode === 'AUTO') throw new Refusal(400, 'This device belongs to the network');
    kept[kind] = kept[kind].filter((entry) => entry !== row);
    return {};
  });
removing('team', 'team/info');
removing('overview', 'device/overview/del');
removing('details', 'device/detail/del');
removing('cameras', 'cctv/overview/del');

route('POST', `${at}/cctv/overview/upsert`, (request) => {
  const { cameras } = writable(request);
  const { data } = request.body;
  if (!data?.mfrs || !data.model) throw new Refusal(400, 'mfrs and model are needed');
  const index = cameras.findIndex(({ id }) => id === data.id);
  if (index < 0) cameras.push({ ...data, id: request.world.nextId() });
  else cameras[index] = data;
  return {};
});

const catalogue: Doc[] = [
  ['Velwick', 'VD-420', 'Dome camera', 'Looks down from the ceiling, 4 megapixels'],
  ['Velwick', 'VB-820', 'Bullet camera', 'For outdoors, sees 60 m at night'],
  ['Velwick', 'VP-25Z', 'Pan and zoom camera', 'Turns all round, zooms in 25 times'],
  ['Ostrava Optics', 'OO-D4', 'Dome camera', 'Looks down from the ceiling, 4 megapixels'],
  ['Ostrava Optics', 'OO-B8', 'Bullet camera', 'For outdoors, 8 megapixels'],
  ['Kestrel Vision', 'KV-360', 'Fisheye camera', 'One for a whole room'],
].map(([mfrs, model, cctvType, remark], i) => ({ mfrs, model, cctvType, remarkId: i + 1, remark }));

route('GET', `${at}/cctv/mfrs`, (request) => {
  readable(request);
  return { list: [...new Set(catalogue.map(({ mfrs }) => mfrs))].map((mfrs) => ({ mfrs })) };
});

route('GET', '/intanalysis/cctv/search', ({ query }) => {
  const { keyword = '', mfrs, type } = query;
  const fits = (row: Doc) =>
    row.model.toLowerCase().includes(keyword.toLowerCase()) &&
    (!mfrs || row.mfrs === mfrs) &&
    (!type || row.cctvType === type);
  return { list: catalogue.filter(fits) };
});

// The logo and the copyright line, which an account has for all its reports.

type Logo = { data: Buffer; mime: string; id: number };

const settingsOf = ({ documents }: Account): { copyright?: string; logo?: Logo } => {
  documents.deliveryPdf ??= {};
  return documents.deliveryPdf;
};

route('GET', `${at}/pdfinfo`, ({ account, origin }) => {
  const { copyright, logo } = settingsOf(account);
  return { data: { copyright, logo: logo && `${origin}/pages/deliveryLogo/${logo.id}` } };
});

route('POST', `${at}/pdfinfo`, ({ account, body, world }) => {
  const kept = settingsOf(account);
  if (body.logo) {
    const [, mime, data] = /^data:(image\/\w+);base64,(.+)$/s.exec(body.logo) ?? [];
    if (!mime || !data) throw new Refusal(400, 'The logo is no picture');
    kept.logo = { mime, data: Buffer.from(data, 'base64'), id: world.nextId() };
  }
  merge(kept, { copyright: body.copyright });
  return {};
});

const open = { open: true };

route(
  'GET',
  '/pages/deliveryLogo/:id',
  ({ world, params }) => {
    const logo = world.accounts.map((account) => settingsOf(account).logo).find((one) => `${one?.id}` === params.id);
    return logo ? new Answer(logo.data, 200, { 'content-type': logo.mime }) : new Answer('Not found', 404);
  },
  open,
);

// The PDF.

type Drawn = { id: string; groupId: number; accountId: number; file: Buffer };

const drawn = ({ documents }: World): Drawn[] => {
  documents.deliveryReports ??= [];
  return documents.deliveryReports;
};

route('POST', `${at}/refresh`, (request) => {
  renew(request.world, networkOf(request, asked(request)), writable(request));
  return {};
});

route('POST', `${at}/generatePdf`, (request) => {
  const { account, body, world } = request;
  const kept = writable(request);
  const network = networkOf(request, body.groupId);
  const { copyright = '', logo } = settingsOf(account);
  const { title, deliveryTime } = kept.title;
  const file = drawReport({
    ...kept,
    world,
    copyright,
    logo: logo?.data,
    language: body.language ?? 'en',
    title: { ...kept.title, title: title || network.name, deliveryTime: deliveryTime || Date.now() },
    devices: devicesOf(world, network),
    risks: body.diagnosisId ? risksOf(world, network).flatMap(({ itemList }) => itemList) : undefined,
  });
  const id = `report-${world.nextId()}`;
  world.documents.deliveryReports = [
    ...drawn(world).slice(-9),
    { id, groupId: network.groupId, accountId: account.id, file },
  ];
  return { data: id };
});

/** Returns a key that only opens reports, in exchange for the login key `notMe`. Answers requests at the cloud's root. */
export const documentKey = ({ world, query }: SimulatedCloudRequest) => {
  const account = world.accounts.find(({ keys }) => (keys.get(query.notMe ?? '') ?? 0) > world.clock.now());
  if (!account) throw new Refusal(2, 'access key missing');
  account.documents.documentKey ??= `doc-${world.nextId()}-${Math.random().toString(36).slice(2)}`;
  return { token: account.documents.documentKey };
};

route(
  'GET',
  `${at}/exportPdf`,
  ({ world, query }) => {
    const key = query.access_token;
    const account = world.accounts.find(({ documents }) => key && documents.documentKey === key);
    const found = drawn(world).find(({ id, groupId }) => id === query.pdfid && `${groupId}` === query.groupId);
    if (!account || found?.accountId !== account.id) return new Answer('No such report', 403);
    const name = { 'content-disposition': 'inline; filename="report.pdf"' };
    return new Answer(found.file, 200, { 'content-type': 'application/pdf', ...name });
  },
  open,
);
