import { accountOfRequest, demandOwnAccount } from '../accountOfRequest';
import { companyOf, findAccount, NOT_ALLOWED } from '../companies';
import { applicationsOf, bindTo, roleOf } from '../partners';
import { type Handler, Refusal, route, type SimulatedCloudRequest } from '../routes';
import type { Account, Doc } from '../world';

// Master accounts, their sub-accounts, and applications to become one.

const NOBODY_THERE = 7001;
const OWN_ACCOUNT = 7002;

/** Adds a route of the partner service, whose paths have no login key. */
const partnerRoute = (path: string, handler: Handler<SimulatedCloudRequest>) =>
  route('POST', `/partner/api/${path}`, handler, { open: true });

partnerRoute('role', (request) => {
  accountOfRequest(request);
  const person = findAccount(request.world, request.body.userId);
  if (!person) throw new Refusal(NOBODY_THERE, 'Nobody has registered with this address');
  return { data: roleOf(request.world, person) };
});

partnerRoute('workposts', () => ({
  data: [
    { workPostCode: 'Business', workPostName: 'Sales and business' },
    { workPostCode: 'Technical', workPostName: 'Technical support' },
    { workPostCode: 'Marketing', workPostName: 'Marketing' },
  ],
}));

partnerRoute('subaccounts', (request) => {
  const master = demandOwnAccount(request, request.body.userId);
  const ownAccounts = request.world.accounts.filter(
    (account) => roleOf(request.world, account).masterAccount === master.account,
  );
  return { data: ownAccounts.map(({ account, name }) => ({ userId: account, userName: name })) };
});

const demandMaster = (request: SimulatedCloudRequest, name: unknown): Account => {
  const master = demandOwnAccount(request, name);
  if (roleOf(request.world, master).role === 'partnerrole') return master;
  throw new Refusal(NOT_ALLOWED, 'Only the manager account of a partner can do this');
};

partnerRoute('subaccounts/bind', (request) => {
  const { world, body } = request;
  const master = demandMaster(request, body.operatorId);
  const person = findAccount(world, body.businessEmail);
  if (!person) throw new Refusal(NOBODY_THERE, 'Nobody has registered with this address');
  if (person === master) throw new Refusal(OWN_ACCOUNT, 'Nobody can be his own sub-account');
  if (roleOf(world, person).masterAccount) throw new Refusal(7005, 'This account belongs to a partner already');
  bindTo(world, master, person);
  return {};
});

partnerRoute('sales', (request) => {
  demandOwnAccount(request, request.body.userId);
  const { world } = request;
  const rina = findAccount(world, 'rina@example.com');
  const team = rina && companyOf(world, rina);
  const sales = world.accounts.filter(({ id }) => team?.members.some(({ accountId }) => accountId === id));
  return { data: sales.map(({ account, name }) => ({ userId: account, userName: name })) };
});

partnerRoute('sales/bind', (request) => {
  const { operatorId, vadsale, vadsaleName } = request.body;
  const role = roleOf(request.world, demandMaster(request, operatorId));
  if (role.isBindVadSale) throw new Refusal(11030, 'A contact is bound already');
  Object.assign(role, { isBindVadSale: true, vadSaleId: vadsale, vadSaleName: vadsaleName });
  return {};
});

/** Adds a route of the version-4 platform, which answers with `status_code` and `status_msg`. */
const platformRoute = (path: string, handler: (request: SimulatedCloudRequest) => unknown) =>
  route(
    'POST',
    `/partner/sub/${path}`,
    (request) => {
      try {
        return { code: undefined, msg: undefined, status_code: 0, status_msg: '', data: handler(request) };
      } catch (error) {
        if (!(error instanceof Refusal)) throw error;
        return { code: undefined, msg: undefined, status_code: error.code, status_msg: error.message };
      }
    },
    { open: true },
  );

const applicationsFrom = (request: SimulatedCloudRequest, name: unknown) => {
  const { account } = demandOwnAccount(request, name);
  return applicationsOf(request.world).filter(({ subUserId }) => subUserId === account);
};

platformRoute('list', (request) => {
  const { account } = demandOwnAccount(request, request.body.masterUserId);
  return { list: applicationsOf(request.world).filter(({ masterUserId }) => masterUserId === account) };
});

platformRoute('process', (request) => {
  const list = applicationsFrom(request, request.body.subUserId);
  return { count: list.length, list };
});

platformRoute('process/cancel', (request) => {
  const lastApplication = applicationsFrom(request, request.body.subUserId)[0];
  if (lastApplication) lastApplication.processStatus = 'repealed';
});

const addApplication = ({ world, body }: SimulatedCloudRequest, processStatus: string) => {
  const { subUserName = '', workPostCode = '', subSuggestion = '' } = body as Doc;
  // The accounts' own spelling, however they were typed.
  const [masterUserId, subUserId] = [body.masterUserId, body.subUserId].map(
    (value) => findAccount(world, value)?.account,
  );
  const application = { masterUserId, subUserId, subUserName, workPostCode, subSuggestion };
  applicationsOf(world).unshift({ id: world.nextId(), ...application, processStatus, masterSuggestion: '' });
};

platformRoute('process/add', (request) => {
  const [lastApplication] = applicationsFrom(request, request.body.subUserId);
  if (lastApplication?.processStatus === 'pending') throw new Refusal(7005, 'Your last application still waits');
  const master = findAccount(request.world, request.body.masterUserId);
  if (!master || roleOf(request.world, master).role !== 'partnerrole')
    throw new Refusal(NOBODY_THERE, 'No partner is managed with this address');
  if (master === accountOfRequest(request)) throw new Refusal(OWN_ACCOUNT, 'Nobody can be his own sub-account');
  addApplication(request, 'pending');
});

platformRoute('add', (request) => {
  demandMaster(request, request.body.masterUserId);
  addApplication(request, 'agree');
});

platformRoute('state', (request) => {
  const { id, processStatus, masterSuggestion = '' } = request.body;
  const application = applicationsOf(request.world).find((otherApplication) => `${otherApplication.id}` === `${id}`);
  if (!application) throw new Refusal(5, 'The application does not exist');
  demandMaster(request, application.masterUserId);
  if (!/^(agree|refuse)$/.test(processStatus)) throw new Refusal(4000, 'Agreed or refused?');
  if (application.processStatus !== 'pending') throw new Refusal(7003, 'The application is no longer open');
  Object.assign(application, { processStatus, masterSuggestion });
});
