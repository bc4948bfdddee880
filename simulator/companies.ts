import { Refusal, type SimulatedCloudRequest } from './routes';
import type { Account, Doc, World } from './world';

// Companies, their staff, and the requests between accounts, for all services of the cloud.

export type TeamRole = 'Owner' | 'Manager' | 'Employee';

export type Member = { accountId: number; teamRole: TeamRole; fullName: string; remark: string };

export type Company = {
  id: number;
  teamName: string;
  teamType: 'Provider' | 'Installer' | 'Guerrilla' | 'Sale' | 'CSE';
  /** Of a provider: "One" is a distributor, "Two" a reseller. */
  providerLevel: 'One' | 'Two';
  /** A code of the domestic region table. */
  cityCode: string;
  /**
   * In place of `cityCode` in the international edition: the company's country, then others where a distributor sells.
   */
  countries: string[];
  companyCode: string;
  companyPhone: string;
  members: Member[];
};

export const NOT_ALLOWED = 7010;

export const companiesOf = (world: World): Company[] => {
  world.documents.companies ??= [];
  return world.documents.companies;
};

export const companyOf = (world: World, { id }: Pick<Account, 'id'>) =>
  companiesOf(world).find(({ members }) => members.some(({ accountId }) => accountId === id));

export const memberOf = (world: World, { id }: Pick<Account, 'id'>) =>
  companyOf(world, { id })?.members.find(({ accountId }) => accountId === id);

/** Adds a company with its staff. What `options` don't name gets a default. */
export const addCompany = (
  world: World,
  options: Pick<Company, 'teamName' | 'teamType'> & Partial<Company>,
  members: [Account, TeamRole, fullName?: string][] = [],
): Company => {
  const id = options.id ?? world.nextId();
  const company: Company = {
    id,
    providerLevel: 'One',
    cityCode: '350100',
    countries: ['United States'],
    companyCode: `C${id}`,
    companyPhone: '',
    members: members.map(([account, teamRole, fullName = account.name]) => ({
      accountId: account.id,
      teamRole,
      fullName,
      remark: '',
    })),
    ...options,
  };
  companiesOf(world).push(company);
  return company;
};

/** Returns the open account with this mail address or phone number. */
export const findAccount = (world: World, name: unknown) => {
  const searchedName = `${name ?? ''}`.trim().toLowerCase();
  return world.accounts.find(
    ({ account, email, phone, closed }) =>
      !closed && searchedName && [account, email, phone].some((ownName) => ownName.toLowerCase() === searchedName),
  );
};

/** Tells whether the user has signed in with a phone number, as in the domestic edition. */
export const isDomestic = ({ account, key }: SimulatedCloudRequest) =>
  !(account.names.get(key) ?? account.account).includes('@');

/** Returns how another user sees an account: by phone number in the domestic edition, else by mail address. */
export const contactOf = (request: SimulatedCloudRequest, { account, email, phone }: Account) =>
  (isDomestic(request) ? phone : email) || account;

/** Returns a member of a company as the cloud shows him. */
export const staffRowOf = (request: SimulatedCloudRequest, { accountId, ...member }: Member): Doc => {
  const person = request.world.accounts.find(({ id }) => id === accountId);
  return { userId: `${accountId}`, ...member, phone: person ? contactOf(request, person) : '' };
};

/** Moves an account into a company. Throws if it owns another one. */
export const joinCompany = (world: World, account: Account, company: Company | undefined) => {
  if (!company) throw new Refusal(7004, 'The company does not exist any more');
  if (memberOf(world, account)?.teamRole === 'Owner') throw new Refusal(7002, 'You lead a company yourself');
  leaveCompany(world, account);
  company.members.push({ accountId: account.id, teamRole: 'Employee', fullName: account.name, remark: '' });
};

export const leaveCompany = (world: World, { id }: Pick<Account, 'id'>) => {
  const company = companyOf(world, { id });
  if (company) company.members = company.members.filter(({ accountId }) => accountId !== id);
};

// Requests, and the messages about them.

const HOUR = 3600000;

/** A request between accounts, or the answer to one, as its receiver sees it. */
export type BindMessage = {
  id: number;
  /** What it is about, such as "BindTeamRequest". */
  msgType: string;
  title: string;
  /** JSON with the sender's name, company and phone number. */
  msgContent: string;
  createTime: number;
  haveRead: string;
  /** "Init" until it has an answer. */
  bindStatus: string;
  /** The account that has sent it; undefined for the first messages of an account. */
  fromId?: number | undefined;
  teamId?: number | undefined;
};

/** The first messages of every account. `age` is in hours. */
const seeds = [
  {
    msgType: 'BindMemberRequest',
    title: 'Invitation to a company',
    from: { sendTeamName: 'Chen Network Services', sendFullName: 'Chen Wei', sendPhone: '19900000021' },
    age: 2,
  },
  {
    msgType: 'RequestBind',
    title: 'A customer wants to work with you',
    from: { sendTeamName: '', sendFullName: 'Marta Lind', sendPhone: '19900000022' },
    age: 5,
  },
  {
    msgType: 'AuthProviderRequest',
    title: 'A company wants to become a service provider',
    from: { sendTeamName: 'Northgate Cabling', sendFullName: 'unknown-23', sendPhone: '19900000023' },
    age: 26,
  },
  {
    msgType: 'BindMemberAccept',
    title: 'Your invitation was accepted',
    from: { sendTeamName: 'Brightline Networks', sendFullName: 'Tom Berg', sendPhone: '19900000024' },
    age: 50,
    bindStatus: 'Binded',
  },
  {
    msgType: 'BindTeamRequest',
    title: 'Somebody wants to join your company',
    from: { sendTeamName: '', sendFullName: 'Ana Costa', sendPhone: '19900000025' },
    age: 75,
    bindStatus: 'Invalid',
  },
];

/** Returns an account's messages about requests, newest first. `fromId` is the account that sent the request. */
export const bindingsOf = (world: World, account: Account): BindMessage[] => {
  account.documents.bindings ??= seeds.map(({ from, age, bindStatus = 'Init', ...message }) => ({
    id: world.nextId(),
    ...message,
    msgContent: JSON.stringify(from),
    createTime: world.clock.now() - age * HOUR,
    haveRead: 'False',
    bindStatus,
  }));
  return account.documents.bindings;
};

const titles: Record<string, string> = {
  BindMemberRequest: 'Invitation to a company',
  BindMemberAccept: 'Your invitation was accepted',
  BindMemberReject: 'Your invitation was declined',
  BindTeamRequest: 'Somebody wants to join your company',
  RequestBind: 'A customer wants to work with you',
  AuthProviderRequest: 'A company wants to become a service provider',
};

/** Sends a message from the user to the account `to`: a request, such as to join its company, or the answer to one. */
export const sendBinding = (
  request: SimulatedCloudRequest,
  to: Account,
  msgType: string,
  bindStatus = 'Init',
): BindMessage => {
  const { world, account: from } = request;
  const message = {
    id: world.nextId(),
    msgType,
    title: titles[msgType] ?? msgType,
    msgContent: JSON.stringify({
      sendTeamName: companyOf(world, from)?.teamName ?? '',
      sendFullName: memberOf(world, from)?.fullName ?? from.name,
      sendPhone: contactOf(request, from),
    }),
    createTime: world.clock.now(),
    haveRead: 'False',
    bindStatus,
    fromId: from.id,
    teamId: companyOf(world, from)?.id,
  };
  bindingsOf(world, to).unshift(message);
  return message;
};

/** Returns the requests that an account has sent and not withdrawn, with their receivers. */
export const requestsFrom = (world: World, { id }: Account, msgType: string): { message: BindMessage; to: Account }[] =>
  world.accounts.flatMap((to) =>
    ((to.documents.bindings ?? []) as BindMessage[])
      .filter((message) => message.fromId === id && message.msgType === msgType && message.bindStatus !== 'Invalid')
      .map((message) => ({ message, to })),
  );

/** Returns the last request of this type that the user has not withdrawn. */
const lastRequestOf = ({ world, account }: SimulatedCloudRequest, msgType: string) =>
  requestsFrom(world, account, msgType).at(-1);

/** Sends a request in place of earlier ones of its type. Throws if the last one has no answer yet. */
export const sendRequest = (request: SimulatedCloudRequest, to: Account, msgType: string) => {
  const { world, account } = request;
  if (lastRequestOf(request, msgType)?.message.bindStatus === 'Init')
    throw new Refusal(7005, 'Your last request still waits');
  for (const { message } of requestsFrom(world, account, msgType)) message.fromId = undefined;
  sendBinding(request, to, msgType);
};

/**
 * Returns the state of the user's last request of this type, with its receiver's name and company; nothing if there is
 * none.
 */
export const requestStateOf = (request: SimulatedCloudRequest, msgType: string): Doc => {
  const lastRequest = lastRequestOf(request, msgType);
  if (!lastRequest) return {};
  const { message, to } = lastRequest;
  return {
    id: message.id,
    bindStatus: message.bindStatus,
    bindFullName: memberOf(request.world, to)?.fullName ?? to.name,
    bindTeamName: companyOf(request.world, to)?.teamName ?? '',
    bindPhone: contactOf(request, to),
  };
};

/** Answers the user who withdraws one of his requests. Throws if it has an answer already. */
export const withdrawRequest = ({ world, account, query }: SimulatedCloudRequest) => {
  const request = world.accounts
    .flatMap((otherAccount) => bindingsOf(world, otherAccount))
    .find(({ id, fromId }) => fromId === account.id && `${id}` === query.id);
  if (!request) throw new Refusal(5, 'The request does not exist');
  if (request.bindStatus !== 'Init') throw new Refusal(7003, 'The request is no longer open');
  request.bindStatus = 'Invalid';
  return {};
};
