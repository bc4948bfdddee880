import { asker, askerNamed } from '../asker';
import { companyOf, NOT_ALLOWED, personBy } from '../companies';
import { applicationsOf, bindTo, roleOf } from '../partners';
import { type Handler, Refusal, route, type SimulatedCloudRequest } from '../routes';
import type { Account, Doc } from '../world';

// Master accounts, their sub-accounts, and applications to become one.

const NOBODY_THERE = 7001;

/** Adds a route of the partner service, whose paths have no login key. */
const partner = (path: string, handler: Handler<SimulatedCloudRequest>) =>
  route('POST', `/partner/api/${path}`, handler, { open: true });

partner('role', (request) => {
  asker(request);
  const person = personBy(request.world, request.body.userId);
  if (!person) throw new Refusal(NOBODY_THERE, 'Nobody has registered with this address');
  return { data: roleOf(request.world, person) };
});

partner('workposts', () => ({
  data: [
    { workPostCode: 'Business', workPostName: 'Sales and business' },
    { workPostCode: 'Technical', workPostName: 'Technical support' },
    { workPostCode: 'Marketing', workPostName: 'Marketing' },
  ],
}));

partner('subaccounts', (request) => {
  const master = askerNamed(request, request.body.userId);
  const ownAccounts = request.world.accounts.filter(
    (account) => roleOf(request.world, account).masterAccount === master.account,
  );
  return { data: ownAccounts.map(({ account, name }) => ({ userId: account, userName: name })) };
});

const masterBy = (request: SimulatedCloudRequest, name: unknown): Account => {
  const master = askerNamed(request, name);
  if (roleOf(request.world, master).role === 'partnerrole') return master;
  throw new Refusal(NOT_ALLOWED, 'Only the manager account of a partner can do this');
};

partner('subaccounts/bind', (request) => {
  const { world, body } = request;
  const master = masterBy(request, body.operatorId);
  const person = personBy(world, body.businessEmail);
  if (!person) throw new Refusal(NOBODY_THERE, 'Nobody has registered with this address');
  const { role, masterAccount } = roleOf(world, person);
  if (role === 'partnerrole') throw new Refusal(7002, 'This account manages a partner itself');
  if (masterAccount) throw new Refusal(7005, 'This account belongs to a partner already');
  bindTo(world, master, person);
  return {};
});

partner('sales', (request) => {
  askerNamed(request, request.body.userId);
  const { world } = request;
  const rina = personBy(world, 'rina@example.com');
  const team = rina && companyOf(world, rina);
  const sales = world.accounts.filter(({ id }) => team?.members.some(({ accountId }) => accountId === id));
  return { data: sales.map(({ account, name }) => ({ userId: account, userName: name })) };
});

partner('sales/bind', (request) => {
  const { operatorId, vadsale, vadsaleName } = request.body;
  const role = roleOf(request.world, masterBy(request, operatorId));
  if (role.isBindVadSale) throw new Refusal(11030, 'A contact is bound already');
  Object.assign(role, { isBindVadSale: true, vadSaleId: vadsale, vadSaleName: vadsaleName });
  return {};
});

/** Adds a route of the version-4 platform, which answers with `status_code` and `status_msg`. */
const platform = (path: string, handler: (request: SimulatedCloudRequest) => unknown) =>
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

const madeBy = (request: SimulatedCloudRequest, name: unknown) => {
  const { account } = askerNamed(request, name);
  return applicationsOf(request.world).filter(({ subUserId }) => subUserId === account);
};

platform('list', (request) => {
  const { account } = askerNamed(request, request.body.masterUserId);
  return { list: applicationsOf(request.world).filter(({ masterUserId }) => masterUserId === account) };
});

platform('process', (request) => {
  const list = madeBy(request, request.body.subUserId);
  return { count: list.length, list };
});

platform('process/cancel', (request) => {
  const lastEntry = madeBy(request, request.body.subUserId)[0];
  if (lastEntry) lastEntry.processStatus = 'repealed';
});

const enter = ({ world, body }: SimulatedCloudRequest, processStatus: string) => {
  const { subUserName = '', workPostCode = '', subSuggestion = '' } = body as Doc;
  // The accounts' own spelling, however they were typed.
  const [masterUserId, subUserId] = [body.masterUserId, body.subUserId].map((value) => personBy(world, value)?.account);
  const asked = { masterUserId, subUserId, subUserName, workPostCode, subSuggestion };
  applicationsOf(world).unshift({ id: world.nextId(), ...asked, processStatus, masterSuggestion: '' });
};

platform('process/add', (request) => {
  const [lastEntry] = madeBy(request, request.body.subUserId);
  if (lastEntry?.processStatus === 'pending') throw new Refusal(7005, 'Your last application still waits');
  const master = personBy(request.world, request.body.masterUserId);
  if (!master || roleOf(request.world, master).role !== 'partnerrole')
    throw new Refusal(NOBODY_THERE, 'No partner is managed with this address');
  enter(request, 'pending');
});

platform('add', (request) => {
  masterBy(request, request.body.masterUserId);
  enter(request, 'agree');
});

platform('state', (request) => {
  const { id, processStatus, masterSuggestion = '' } = request.body;
  const foundEntry = applicationsOf(request.world).find((entry) => `${entry.id}` === `${id}`);
  if (!foundEntry) throw new Refusal(5, 'The application does not exist');
  masterBy(request, foundEntry.masterUserId);
  if (!/^(agree|refuse)$/.test(processStatus)) throw new Refusal(4000, 'Agreed or refused?');
  if (foundEntry.processStatus !== 'pending') throw new Refusal(7003, 'The application is no longer open');
  Object.assign(foundEntry, { processStatus, masterSuggestion });
});
