import { demandWriting, lanOfNetwork, networkOf } from '../cloudWorld';
import { Refusal, route, type SimulatedCloudRequest } from '../routes';
import { html, result, type Say, sayTo, webPage } from '../webPage';
import type { Doc, Network, World } from '../world';

// The printers of a network, and the web page on which visitors print.

const addDriver = (names: string[], driver: string) => names.map((model) => ({ model, driver }));

const modelNamesOf = (name: string, first: number, count: number) =>
  Array.from({ length: count }, (_, index) => `${name} ${first + index * 10}`);

const makers = [
  {
    name: 'Velwick',
    manufacture: 'VELWICK',
    list: addDriver([...modelNamesOf('LaserLine', 1100, 40), ...modelNamesOf('JetDesk', 300, 25)], 'velwick-pcl6'),
  },
  { name: 'Pinebox', manufacture: 'PINEBOX', list: addDriver(modelNamesOf('PX', 2010, 30), 'pinebox-ps') },
  { name: 'Quillon', manufacture: 'QUILLON', list: addDriver(['Q1', 'Q1 Wide', 'Q2 Label'], 'quillon-raster') },
];

const PRINT = '/service/api/cloud/print';

const printersOf = (network: Network): Doc[] => {
  network.documents.printers ??= [];
  return network.documents.printers;
};

const demandPrinter = (network: Network, id: unknown): Doc => {
  const printer = printersOf(network).find((entry) => `${entry.id}` === `${id}`);
  if (!printer) throw new Refusal(33004, 'The printer does not exist');
  return printer;
};

route('GET', `${PRINT}/printer/model/list`, () => ({ list: makers }));
route('GET', `${PRINT}/printer/list`, (request) => ({ list: printersOf(networkOf(request, request.query.group_id)) }));
route('GET', `${PRINT}/printer/:id`, (request) => ({
  printer: demandPrinter(networkOf(request, request.query.group_id), request.params.id),
}));

const fields = ['manufacture', 'model', 'driver', 'connectionType', 'clientIp', 'clientQueue', 'location', 'label'];

route('POST', `${PRINT}/printer`, (request) => {
  const { world, body } = request;
  const network = demandWriting(request, networkOf(request, body.groupId));
  const sentFields = Object.fromEntries(fields.map((name) => [name, `${body[name] ?? ''}`]));
  if (!sentFields.label || !sentFields.model) throw new Refusal(33001, 'The printer needs a name and a model');
  if (body.id) return { printer: Object.assign(demandPrinter(network, body.id), sentFields) };
  const printer = { id: world.nextId(), groupId: network.groupId, ...sentFields };
  printersOf(network).push(printer);
  return { printer };
});

route('DELETE', `${PRINT}/printer/:id`, (request) => {
  const network = networkOf(request, request.query.group_id);
  const printer = demandPrinter(network, request.params.id);
  network.documents.printers = printersOf(network).filter((entry) => entry !== printer);
  return {};
});

const shareCodeOf = (network: Network) => {
  network.documents.printCode ??= Math.random().toString(36).slice(2, 12);
  return `${network.documents.printCode}`;
};

route('POST', `${PRINT}/share/enable`, (request) => {
  const shareCode = shareCodeOf(demandWriting(request, networkOf(request, request.body.groupId)));
  return { shareCode, shareUrl: `${request.origin}/pages/print/${shareCode}` };
});

// Print jobs.

type PrintJob = { id: number; printerId: number; title: string; at: number };

const isClientOnline = (world: World, network: Network, ip: string) => {
  const lan = lanOfNetwork(world, network.lnid);
  return world.clients.some((client) => client.lanId === lan?.id && client.online && client.ip === ip);
};

/** Adds a print job and returns it. */
const print = (world: World, network: Network, printerId: unknown, title: string): PrintJob => {
  const { id } = demandPrinter(network, printerId);
  const job = { id: world.nextId(), printerId: id, title, at: world.clock.now() };
  network.documents.printJobs ??= [];
  network.documents.printJobs.push(job);
  return job;
};

/** Returns the state of a print job. It fails if the printer is offline. */
const jobStatusOf = (world: World, network: Network, id: unknown) => {
  const jobs: PrintJob[] = network.documents.printJobs ?? [];
  const job = jobs.find((otherJob) => `${otherJob.id}` === `${id}`);
  if (!job) throw new Refusal(33005, 'There is no such print job');
  const age = world.clock.now() - job.at;
  if (age < 2000) return 'WAITING';
  const printer = printersOf(network).find((entry) => entry.id === job.printerId);
  if (!printer || !isClientOnline(world, network, printer.clientIp)) return 'FAILED';
  return age < 6000 ? 'PRINTING' : 'FINISH';
};

route('GET', `${PRINT}/test/file`, (request) => {
  demandPrinter(networkOf(request, request.query.group_id), request.query.printer_id);
  return { data: { fileUrl: `${request.origin}/pages/print/test.pdf` } };
});

route('POST', `${PRINT}/test/execute`, (request) => {
  const { groupId, printerId, fileUrl } = request.body;
  const network = demandWriting(request, networkOf(request, groupId));
  if (!fileUrl) throw new Refusal(33006, 'There is nothing to print');
  return { data: { jobId: print(request.world, network, printerId, 'Test page').id } };
});

route('GET', `${PRINT}/job/queue/:id`, (request) => ({
  data: { status: jobStatusOf(request.world, networkOf(request, request.query.group_id), request.params.id) },
}));

// The web page behind the shared link. It needs no login.

const networkOfLink = ({ world, params }: SimulatedCloudRequest): Network => {
  const network = world.networks.find(({ documents }) => documents.printCode && documents.printCode === params.code);
  if (!network) throw new Refusal(404, 'This link is no longer valid');
  return network;
};

/** Sends the file's name to the printer, and says how the print job goes. */
const script = (say: Say) => `
const words = ${JSON.stringify({
  WAITING: say('Waiting for the printer', '等待打印机'),
  PRINTING: say('Printing', '正在打印'),
  FINISH: say('Printed', '打印完成'),
  FAILED: say('The printer does not answer', '打印机无响应'),
})};
const status = document.querySelector('[role=status]');
document.querySelector('form').onsubmit = async (event) => {
  event.preventDefault();
  const { printerId } = Object.fromEntries(new FormData(event.target));
  const title = document.querySelector('[type=file]').files[0].name;
  const headers = { 'content-type': 'application/json' };
  const sent = await fetch(location.pathname, { method: 'POST', headers, body: JSON.stringify({ printerId, title }) });
  const { jobId } = await sent.json();
  for (let state = 'WAITING'; ; ) {
    status.textContent = words[state];
    if (state === 'FINISH' || state === 'FAILED') return;
    await new Promise((resolve) => setTimeout(resolve, 500));
    state = (await (await fetch(location.pathname + '/job?id=' + jobId)).json()).status;
  }
};`;

/** Answers with the web page on which visitors choose a printer and a file, and see how the print job goes. */
const answerPrintPage = (request: SimulatedCloudRequest) => {
  const say = sayTo(request);
  const network = networkOfLink(request);
  const printers = printersOf(network);
  const title = say('Print', '打印');
  if (!printers.length) {
    const advice = say('Ask the staff, please.', '请咨询工作人员。');
    return webPage(request, { title }, result('neutral', say('There is no printer here yet', '暂无打印机'), advice));
  }
  const choices = printers.map(
    ({ id, label, location }, index) =>
      html`<label class="row"><input type="radio" name="printerId" value="${id}"${!index && html` checked`}><span><b>${label}</b><small>${location}</small></span></label>`,
  );
  return webPage(
    request,
    { title, script: script(say) },
    html`<h1>${say(`Print at ${network.name}`, `在 ${network.name} 打印`)}</h1>
<form><section><h2>${say('Printer', '打印机')}</h2>${choices}</section>
<section><label>${say('Your file', '您的文件')}<input type="file" required></label><p role="status"></p><button>${title}</button></section></form>`,
  );
};

const open = { open: true };
route('GET', '/pages/print/:code', answerPrintPage, open);
route(
  'POST',
  '/pages/print/:code',
  (request) => ({
    jobId: print(request.world, networkOfLink(request), request.body.printerId, `${request.body.title}`).id,
  }),
  open,
);
route(
  'GET',
  '/pages/print/:code/job',
  (request) => ({ status: jobStatusOf(request.world, networkOfLink(request), request.query.id) }),
  open,
);
