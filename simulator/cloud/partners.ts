import { asker, askerNamed } from '../asker';
import { companyOf, NOT_ALLOWED, personBy } from '../companies';
import { applicationsOf, bindTo, roleOf } from '../partners';
import { type CloudAsk, type Handler, Refusal, route } from '../routes';
import type { Account, Doc } from '../world';

// Master accounts, their sub-accounts, and applications to become one.

const NOBODY_THERE = 7001;

/** Adds a route of the partner service, whose paths have no login key. */
const partner = (path: string, handler: Handler<CloudAsk>) =>
  route('POST', `/partner/api/${path}`, handler, { open: true });

partner('role', (ask) => {
  asker(ask);
  const person = personBy(ask.world, ask.body.userId);
  if (!person) throw new Refusal(NOBODY_THERE, 'Nobody has registered with this address');
  return { data: roleOf(ask.world, person) };
});

partner('workposts', () => ({
  data: [
    { workPostCode: 'Business', workPostName: 'Sales and business' },
    { workPostCode: 'Technical', workPostName: 'Technical support' },
    { workPostCode: 'Marketing', workPostName: 'Marketing' },
  ],
}));

partner('subaccounts', (ask) => {
  const master = askerNamed(ask, ask.body.userId);
  const own = ask.world.accounts.filter((one) => roleOf(ask.world, one).masterAccount === master.account);
  return { data: own.map(({ account, name }) => ({ userId: account, userName: name })) };
});

const masterBy = (ask: CloudAsk, name: unknown): Account => {
  const master = askerNamed(ask, name);
  if (roleOf(ask.world, master).role === 'partnerrole') return master;
  throw new Refusal(NOT_ALLOWED, 'Only the manager account of a partner can do this');
};

partner('subaccounts/bind', (ask) => {
  const { world, body } = ask;
  const master = masterBy(ask, body.operatorId);
  const person = personBy(world, body.businessEmail);
  if (!person) throw new Refusal(NOBODY_THERE, 'Nobody has registered with this address');
  const { role, masterAccount } = roleOf(world, person);
  if (role === 'partnerrole') throw new Refusal(7002, 'This account manages a partner itself');
  if (masterAccount) throw new Refusal(7005, 'This account belongs to a partner already');
  bindTo(world, master, person);
  return {};
});

partner('sales', (ask) => {
  askerNamed(ask, ask.body.userId);
  const { world } = ask;
  const rina = personBy(world, 'rina@example.com');
  const team = rina && companyOf(world, rina);
  const sales = world.accounts.filter(({ id }) => team?.members.some(({ accountId }) => accountId === id));
  return { data: sales.map(({ account, name }) => ({ userId: account, userName: name })) };
});

partner('sales/bind', (ask) => {
  const { operatorId, vadsale, vadsaleName } = ask.body;
  const role = roleOf(ask.world, masterBy(ask, operatorId));
  if (role.isBindVadSale) throw new Refusal(11030, 'A contact is bound already');
  Object.assign(role, { isBindVadSale: true, vadSaleId: vadsale, vadSaleName: vadsaleName });
  return {};
});

/** Adds a route of the version-4 platform, which answers with `status_code` and `status_msg`. */
const platform = (path: string, handler: (ask: CloudAsk) => unknown) =>
  route(
    'POST',
    `/partner/sub/${path}`,
    (ask) => {
      try {
        return { code: undefined, msg: undefined, status_code: 0, status_msg: '', data: handler(ask) };
      } catch (error) {
        if (!(error instanceof Refusal)) throw error;
        return { code: undefined, msg: undefined, status_code: error.code, status_msg: error.message };
      }
    },
    { open: true },
  );

const madeBy = (ask: CloudAsk, name: unknown) => {
  const { account } = askerNamed(ask, name);
  return applicationsOf(ask.world).filter(({ subUserId }) => subUserId === account);
};

platform('list', (ask) => {
  const { account } = askerNamed(ask, ask.body.masterUserId);
  return { list: applicationsOf(ask.world).filter(({ masterUserId }) => masterUserId === account) };
});

platform('process', (ask) => {
  const list = madeBy(ask, ask.body.subUserId);
  return { count: list.length, list };
});

platform('process/cancel', (ask) => {
  const last = madeBy(ask, ask.body.subUserId)[0];
  if (last) last.processStatus = 'repealed';
});

const enter = ({ world, body }: CloudAsk, processStatus: string) => {
  const { subUserName = '', workPostCode = '', subSuggestion = '' } = body as Doc;
  // The accounts' own spelling, however they were typed.
  const [masterUserId, subUserId] = [body.masterUserId, body.subUserId].map((one) => personBy(world, one)?.account);
  const asked = { masterUserId, subUserId, subUserName, workPostCode, subSuggestion };
  applicationsOf(world).unshift({ id: world.nextId(), ...asked, processStatus, masterSuggestion: '' });
};

platform('process/add', (ask) => {
  const [last] = madeBy(ask, ask.body.subUserId);
  if (last?.processStatus === 'pending') throw new Refusal(7005, 'Your last application still waits');
  const master = personBy(ask.world, ask.body.masterUserId);
  if (!master || roleOf(ask.world, master).role !== 'partnerrole')
    throw new Refusal(NOBODY_THERE, 'No partner is managed with this address');
  enter(ask, 'pending');
});

platform('add', (ask) => {
  masterBy(ask, ask.body.masterUserId);
  enter(ask, 'agree');
});

platform('state', (ask) => {
  const { id, processStatus, masterSuggestion = '' } = ask.body;
  const found = applicationsOf(ask.world).find((one) => `${one.id}` === `${id}`);
  if (!found) throw new Refusal(5, 'The application does not exist');
  masterBy(ask, found.masterUserId);
  if (!/^(agree|refuse)$/.test(processStatus)) throw new Refusal(4000, 'Agreed or refused?');
  if (found.processStatus !== 'pending') throw new Refusal(7003, 'The application is no longer open');
  Object.assign(found, { processStatus, masterSuggestion });
});
