import { demandWriting, devicesOf, dottedMacOf, networkOf } from '../cloudWorld';
import { commonTypeOf } from '../models';
import { drawReport } from '../reportFile';
import { Answer, Refusal, route, type SimulatedCloudRequest } from '../routes';
import type { Account, Doc, Network, World } from '../world';
import { risksOf } from './risks';

// The report that a customer gets when a network is finished: its contents and the PDF.

const DELIVERY = '/service/api/delivery';

type ReportContents = { title: Doc; team: Doc[]; overview: Doc[]; details: Doc[]; cameras: Doc[] };
/**
 * `title` is a single record; leaving it out lets the compiler refuse it where the routes below
 * expect a list.
 */
type ListName = Exclude<keyof ReportContents, 'title'>;

/**
 * The parameter is a list of rows; inside this function it hides the function of the same name
 * further down.
 */
const manualRowsOf = (addReadingRoute: Doc[]) => addReadingRoute.filter(({ addingMode }) => addingMode === 'MANUAL');

/**
 * Writes the network's present devices into the report, by model and one by one. Rows that the installer has added
 * stay.
 */
const renewDeviceRows = (world: World, network: Network, contents: ReportContents) => {
  const devices = devicesOf(world, network);
  // A Set keeps the order of first appearance, so the models stand in the order of the devices.
  // KIV24, LQ5-P, KIV24 give two rows, with amounts 2 and 1.
  const models = [...new Set(devices.map(({ productClass }) => productClass))];
  const addingMode = 'AUTO';
  const overview = models.map((productClass) => {
    const devicesOfModel = devices.filter((device) => device.productClass === productClass);
    // Each model comes from this same device list, so there is at least one device, and the first
    // one's type stands for all.
    const productType = commonTypeOf(devicesOfModel[0]?.productType ?? '');
    return {
      id: `model-${productClass}`,
      productClass,
      productType,
      amount: devicesOfModel.length,
      remark: '',
      addingMode,
    };
  });
  // The ids derive from the serial numbers, so a device's row keeps its id through each renewal.
  const details = devices.map((device) => ({
    id: `device-${device.serialNumber}`,
    sn: device.serialNumber,
    productClass: device.productClass,
    productType: commonTypeOf(device.productType),
    aliasName: device.hostName,
    mac: dottedMacOf(device.mac),
    localIp: device.ip,
    webName: 'admin',
    webPassword: device.password,
    telnetName: '',
    telnetPassword: '',
    addingMode,
  }));
  // Only MANUAL rows are taken from the old lists. Old AUTO rows are dropped, so a device that has
  // left the network disappears and one that stayed isn't listed twice. `team` and `cameras` are
  // not touched.
  contents.overview = [...overview, ...manualRowsOf(contents.overview)];
  contents.details = [...details, ...manualRowsOf(contents.details)];
};

/** Returns what the network's report contains. Creates it at the first request. */
const contentsOf = ({ world }: SimulatedCloudRequest, network: Network): ReportContents => {
  // Even a mere reading creates and stores the report. Afterwards callers get the stored object
  // itself, so what they change in it lasts without being saved.
  if (!network.documents.delivery) {
    const contents: ReportContents = {
      title: { id: world.nextId() },
      team: [],
      overview: [],
      details: [],
      cameras: [],
    };
    renewDeviceRows(world, network, contents);
    network.documents.delivery = contents;
  }
  return network.documents.delivery;
};

/**
 * The requests name the network in three ways, and the query goes before the body.
 */
const groupIdOf = ({ query, body }: SimulatedCloudRequest) => query.group_id ?? query.groupId ?? body.groupId;
const readableContentsOf = (request: SimulatedCloudRequest) =>
  contentsOf(request, networkOf(request, groupIdOf(request)));
/**
 * `demandWriting` gets the network before `contentsOf` does, so a refusal there comes before the
 * report is created or changed.
 */
const writableContentsOf = (request: SimulatedCloudRequest) =>
  contentsOf(request, demandWriting(request, networkOf(request, groupIdOf(request))));

/** Replaces the fields that were sent. */
const replaceFields = (record: Doc, changes: Doc) => {
  // Only `undefined` means "not sent". An empty text or null is stored, so a field can be emptied
  // on purpose.
  for (const [name, value] of Object.entries(changes)) if (value !== undefined) record[name] = value;
};

route('GET', `${DELIVERY}/title/info`, (request) => ({ data: readableContentsOf(request).title }));
route('PUT', `${DELIVERY}/title/info`, (request) => {
  replaceFields(writableContentsOf(request).title, request.body);
  return {};
});

/** Adds the request that reads a list of the report. */
const addReadingRoute = (listName: ListName, path: string) =>
  route('GET', `${DELIVERY}/${path}`, (request) => ({ list: readableContentsOf(request)[listName] }));
addReadingRoute('team', 'team/info');
addReadingRoute('overview', 'device/overview');
addReadingRoute('details', 'device/details');
addReadingRoute('cameras', 'cctv/overview');

/** Adds the request that adds a row to a list of the report. `requiredField` must not be missing. */
const addAddingRoute = (listName: ListName, path: string, requiredField: string, addingMode?: string) =>
  route('POST', `${DELIVERY}/${path}`, (request) => {
    // `groupId` only tells which network is meant and must not end up in the row.
    const { groupId: _, ...row } = request.body;
    // An empty text counts as missing too. The refusal comes before the contents are fetched.
    if (!row[requiredField]) throw new Refusal(400, `${requiredField} is missing`);
    // `id` and `addingMode` follow the spread, so they win over values sent under these names.
    // MANUAL is what lets a row survive the next renewal; team rows are added without a mode.
    writableContentsOf(request)[listName].push({
      ...row,
      id: request.world.nextId(),
      ...(addingMode && { addingMode }),
    });
    return {};
  });
addAddingRoute('team', 'team/info', 'username');
addAddingRoute('overview', 'device/overview/add', 'productClass', 'MANUAL');
addAddingRoute('details', 'device/detail/add', 'sn', 'MANUAL');

/** Adds the request that deletes a row of a list of the report. */
const addRemovingRoute = (listName: ListName, path: string) =>
  route('DELETE', `${DELIVERY}/${path}`, (request) => {
    const contents = writableContentsOf(request);
    // Ids are numbers from `nextId` or texts such as "device-…", while the query holds text, so
    // both sides are compared as text.
    const row = contents[listName].find(({ id }) => `${id}` === request.query.id);
    if (!row) throw new Refusal(404, 'There is no such row');
    // An automatic row would return at the next renewal as long as the device is in the network.
    if (row.addingMode === 'AUTO') throw new Refusal(400, 'This device belongs to the network');
    // Puts a new array into the stored contents, so the list must be reached through `contents`
    // and not through an older reference.
    contents[listName] = contents[listName].filter((otherRow) => otherRow !== row);
    return {};
  });
addRemovingRoute('team', 'team/info');
addRemovingRoute('overview', 'device/overview/del');
addRemovingRoute('details', 'device/detail/del');
addRemovingRoute('cameras', 'cctv/overview/del');

route('POST', `${DELIVERY}/cctv/overview/upsert`, (request) => {
  const { cameras } = writableContentsOf(request);
  const { data } = request.body;
  if (!data?.mfrs || !data.model) throw new Refusal(400, 'mfrs and model are needed');
  // A known id replaces the whole row, without merging. With rows 31 and 32, id 32 replaces the
  // second; id 99 or none gives -1 and adds a row under a new id, whatever was sent.
  const index = cameras.findIndex(({ id }) => id === data.id);
  if (index < 0) cameras.push({ ...data, id: request.world.nextId() });
  else cameras[index] = data;
  return {};
});

/**
 * `remarkId` is the position counted from 1, so inserting a model in the middle shifts the ids
 * after it.
 */
const catalogue: Doc[] = [
  ['Velwick', 'VD-420', 'Dome camera', 'Looks down from the ceiling, 4 megapixels'],
  ['Velwick', 'VB-820', 'Bullet camera', 'For outdoors, sees 60 m at night'],
  ['Velwick', 'VP-25Z', 'Pan and zoom camera', 'Turns all round, zooms in 25 times'],
  ['Ostrava Optics', 'OO-D4', 'Dome camera', 'Looks down from the ceiling, 4 megapixels'],
  ['Ostrava Optics', 'OO-B8', 'Bullet camera', 'For outdoors, 8 megapixels'],
  ['Kestrel Vision', 'KV-360', 'Fisheye camera', 'One for a whole room'],
].map(([mfrs, model, cctvType, remark], i) => ({ mfrs, model, cctvType, remarkId: i + 1, remark }));

route('GET', `${DELIVERY}/cctv/mfrs`, (request) => {
  readableContentsOf(request);
  // The six models come from three makers, each listed once in catalogue order.
  return { list: [...new Set(catalogue.map(({ mfrs }) => mfrs))].map((mfrs) => ({ mfrs })) };
});

route('GET', '/intanalysis/cctv/search', ({ query }) => {
  const { keyword = '', mfrs, type } = query;
  // The keyword is sought in the model's name only, in any case, while maker and type must be
  // equal. "v" with "Dome camera" finds just VD-420.
  const isFound = (row: Doc) =>
    row.model.toLowerCase().includes(keyword.toLowerCase()) &&
    (!mfrs || row.mfrs === mfrs) &&
    (!type || row.cctvType === type);
  return { list: catalogue.filter(isFound) };
});

// The logo and the copyright line, which an account has for all its reports.

type Logo = { data: Buffer; mime: string; id: number };

/**
 * Creates the settings at first use and returns the stored object, so assigning to its fields is
 * enough to save them.
 */
const settingsOf = ({ documents }: Account): { copyright?: string; logo?: Logo } => {
  documents.deliveryPdf ??= {};
  return documents.deliveryPdf;
};

route('GET', `${DELIVERY}/pdfinfo`, ({ account, origin }) => {
  const { copyright, logo } = settingsOf(account);
  return { data: { copyright, logo: logo && `${origin}/pages/deliveryLogo/${logo.id}` } };
});

route('POST', `${DELIVERY}/pdfinfo`, ({ account, body, world }) => {
  const settings = settingsOf(account);
  if (body.logo) {
    // Splits a data URL: "data:image/png;base64,AAAA" gives "image/png" and "AAAA". `\w+` stops at
    // a plus sign, so "image/svg+xml" doesn't match and is refused below. The `s` flag allows line
    // breaks in the data.
    const [, mime, data] = /^data:(image\/\w+);base64,(.+)$/s.exec(body.logo) ?? [];
    if (!mime || !data) throw new Refusal(400, 'The logo is no picture');
    // A new picture gets a new id and with it a new address.
    settings.logo = { mime, data: Buffer.from(data, 'base64'), id: world.nextId() };
  }
  replaceFields(settings, { copyright: body.copyright });
  return {};
});

const open = { open: true };

route(
  'GET',
  '/pages/deliveryLogo/:id',
  ({ world, params }) => {
    // The address names only the logo, not its owner, so the accounts are searched through.
    const logo = world.accounts
      .map((account) => settingsOf(account).logo)
      .find((otherLogo) => `${otherLogo?.id}` === params.id);
    return logo ? new Answer(logo.data, 200, { 'content-type': logo.mime }) : new Answer('Not found', 404);
  },
  open,
);

// The PDF.

type PdfReport = { id: string; groupId: number; accountId: number; file: Buffer };

const pdfReportsIn = ({ documents }: World): PdfReport[] => {
  documents.deliveryReports ??= [];
  return documents.deliveryReports;
};

route('POST', `${DELIVERY}/refresh`, (request) => {
  // Arguments are evaluated first, so the check for writing is done before any row changes.
  renewDeviceRows(request.world, networkOf(request, groupIdOf(request)), writableContentsOf(request));
  return {};
});

route('POST', `${DELIVERY}/generatePdf`, (request) => {
  const { account, body, world } = request;
  const contents = writableContentsOf(request);
  const network = networkOf(request, body.groupId);
  const { copyright = '', logo } = settingsOf(account);
  const { title, deliveryTime } = contents.title;
  // `title` must follow `...contents` to replace it. The network's name and the present time fill
  // in for an empty title or delivery time in this drawing only; nothing is stored, so a later PDF
  // takes the values of its own time. Risks are passed as one flat list, and only if the request
  // names a diagnosis.
  const file = drawReport({
    ...contents,
    world,
    copyright,
    logo: logo?.data,
    language: body.language ?? 'en',
    title: { ...contents.title, title: title || network.name, deliveryTime: deliveryTime || Date.now() },
    devices: devicesOf(world, network),
    risks: body.diagnosisId ? risksOf(world, network).flatMap(({ itemList }) => itemList) : undefined,
  });
  const id = `report-${world.nextId()}`;
  // Keeps the nine latest reports and adds the new one, so at most ten remain for all accounts
  // together. When an eleventh is made, the oldest can no longer be downloaded.
  world.documents.deliveryReports = [
    ...pdfReportsIn(world).slice(-9),
    { id, groupId: network.groupId, accountId: account.id, file },
  ];
  return { data: id };
});

/**
 * Returns a key that only opens reports, in exchange for the login key `notMe`. Answers requests at the cloud's root.
 */
export const answerDocumentKey = ({ world, query }: SimulatedCloudRequest) => {
  // `keys` maps a login key to the time when it ends. An unknown key counts as 0 and so as
  // expired, as does a key at the very moment it ends.
  const account = world.accounts.find(({ keys }) => (keys.get(query.notMe ?? '') ?? 0) > world.clock.now());
  if (!account) throw new Refusal(2, 'access key missing');
  // Made once for each account and then kept, so repeated requests return the same token.
  account.documents.documentKey ??= `doc-${world.nextId()}-${Math.random().toString(36).slice(2)}`;
  return { token: account.documents.documentKey };
};

route(
  'GET',
  `${DELIVERY}/exportPdf`,
  ({ world, query }) => {
    const key = query.access_token;
    // Without `key &&`, a request with no token would match an account that has no document key
    // yet, since both would be `undefined`.
    const account = world.accounts.find(({ documents }) => key && documents.documentKey === key);
    const report = pdfReportsIn(world).find(({ id, groupId }) => id === query.pdfid && `${groupId}` === query.groupId);
    // Also covers a missing report, whose `accountId` is `undefined`. The token must belong to the
    // account that made the PDF.
    if (!account || report?.accountId !== account.id) return new Answer('No such report', 403);
    const name = { 'content-disposition': 'inline; filename="report.pdf"' };
    return new Answer(report.file, 200, { 'content-type': 'application/pdf', ...name });
  },
  open,
);
