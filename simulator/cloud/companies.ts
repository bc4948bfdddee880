import {
  addCompany,
  type Company,
  companiesOf,
  companyOf,
  contactOf,
  isDomestic,
  leaveCompany,
  type Member,
  memberOf,
  NOT_ALLOWED,
  personBy,
  requestState,
  sendBinding,
  sendRequest,
  sentBy,
  staffRow,
  type TeamRole,
  withdrawRequest,
} from '../companies';
import { type CloudAsk, Refusal, route } from '../routes';
import type { Doc } from '../world';

// An account's company and its staff.

const own = ({ world, account }: CloudAsk): { company: Company; member: Member } => {
  const company = companyOf(world, account);
  const member = memberOf(world, account);
  if (!company || !member) throw new Refusal(7004, 'You have no company');
  return { company, member };
};

/** Returns the user's company and membership. Throws unless he has one of these roles. */
const ownAs = (ask: CloudAsk, ...roles: TeamRole[]) => {
  const found = own(ask);
  if (!roles.includes(found.member.teamRole))
    throw new Refusal(NOT_ALLOWED, 'Your role in the company does not allow this');
  return found;
};

const cityOf = (ask: CloudAsk, { cityCode, countries }: Company) => (isDomestic(ask) ? cityCode : (countries[0] ?? ''));

route('GET', '/market/member/self', (ask) => {
  const { world, account } = ask;
  const company = companyOf(world, account);
  const member = memberOf(world, account);
  if (!company || !member)
    return { data: { team: {}, teamMember: { fullName: account.name, phone: contactOf(ask, account) } } };
  const { members, countries, ...team } = company;
  return {
    data: {
      team: { ...team, cityCode: cityOf(ask, company) },
      teamMember: { teamId: `${company.id}`, ...staffRow(ask, member) },
    },
  };
});

route('POST', '/market/member/self/update', (ask) => {
  const { fullName = '' } = ask.query;
  const member = memberOf(ask.world, ask.account);
  if (member) member.fullName = fullName;
  else ask.account.name = fullName;
  return { msg: 'Your name is saved' };
});

route('POST', '/market/member/self/delete', (ask) => {
  if (own(ask).member.teamRole === 'Owner') throw new Refusal(NOT_ALLOWED, 'Hand the company over before you leave it');
  leaveCompany(ask.world, ask.account);
  return {};
});

const companyBy = (ask: CloudAsk, teamId: unknown) =>
  teamId ? companiesOf(ask.world).find(({ id }) => `${id}` === `${teamId}`) : own(ask).company;

const staff = (ask: CloudAsk): Doc[] =>
  (companyBy(ask, ask.body.teamId)?.members ?? []).map((member) => staffRow(ask, member));

/** Pages count from 0. */
const page = <T>(list: T[], { pageIndex = 0, limit = 20 }: Doc) => ({
  count: list.length,
  data: list.slice(Number(pageIndex) * Number(limit), (Number(pageIndex) + 1) * Number(limit)),
});

const all = (ask: CloudAsk) => {
  const data = staff(ask);
  return { count: data.length, data };
};
route('GET', '/market/team/members', all);
route('POST', '/market/team/members', all);
route('GET', '/market/staff', all);
route('POST', '/market/team/members/search', (ask) =>
  page(
    staff(ask).filter(({ phone }) => `${phone}`.includes(ask.body.phone ?? '')),
    ask.query,
  ),
);

route('POST', '/market/company/search', ({ world, query, body: { cityCode, teamName = '' } }) =>
  page(
    companiesOf(world)
      .filter((one) => one.teamType === 'Provider' && (!cityCode || one.countries.includes(cityCode)))
      .filter((one) => one.teamName.toLowerCase().includes(`${teamName}`.toLowerCase()))
      .map(({ id, teamName: name, providerLevel }) => ({ id, teamName: name, providerLevel })),
    query,
  ),
);

/** Changes a company. The domestic edition sends the code of a region, the international one the name of a country. */
const change = (ask: CloudAsk, company: Company) => {
  const { teamName, cityCode, companyPhone = company.companyPhone } = ask.body;
  if (!teamName || !cityCode) throw new Refusal(4000, 'A company needs a name and a place');
  Object.assign(company, { teamName, companyPhone });
  if (isDomestic(ask)) company.cityCode = `${cityCode}`;
  else company.countries = [`${cityCode}`, ...company.countries.slice(1)];
  return { data: { teamName, cityCode } };
};

route('POST', '/market/team/add', (ask) => {
  const { world, account, body } = ask;
  if (companyOf(world, account)) throw new Refusal(7005, 'You belong to a company already');
  if (!body.teamName || !body.cityCode) throw new Refusal(4000, 'A company needs a name and a place');
  return change(ask, addCompany(world, { teamName: body.teamName, teamType: 'Installer' }, [[account, 'Owner']]));
});

route('POST', '/market/team/update', (ask) => {
  const { company } = ownAs(ask, 'Owner', 'Manager');
  if (`${company.id}` !== `${ask.body.id}`) throw new Refusal(NOT_ALLOWED, 'This is not your company');
  return change(ask, company);
});

route('POST', '/market/team/delete', (ask) => {
  const { company } = ownAs(ask, 'Owner');
  if (`${company.id}` !== ask.query.teamId) throw new Refusal(NOT_ALLOWED, 'This is not your company');
  ask.world.documents.companies = companiesOf(ask.world).filter((one) => one !== company);
  return {};
});

const memberBy = ({ company }: ReturnType<typeof own>, userId: unknown) => {
  const found = company.members.find(({ accountId }) => `${accountId}` === `${userId}`);
  if (!found) throw new Refusal(7006, 'This person does not belong to your company');
  return found;
};

/** Returns another member of the company. Throws if `userId` is the user himself. */
const otherMember = (mine: ReturnType<typeof own>, userId: unknown) => {
  const found = memberBy(mine, userId);
  if (found === mine.member) throw new Refusal(NOT_ALLOWED, 'This can’t be done to yourself');
  return found;
};

route('POST', '/market/team/transfer', (ask) => {
  const mine = ownAs(ask, 'Owner');
  otherMember(mine, ask.query.id).teamRole = 'Owner';
  mine.member.teamRole = 'Manager';
  return {};
});

route('POST', '/market/staff/update', (ask) => {
  const { userId, teamRole, remark } = ask.body;
  const found = memberBy(own(ask), userId);
  if (teamRole && teamRole !== found.teamRole) {
    const other = otherMember(ownAs(ask, 'Owner', 'Manager'), userId);
    if (other.teamRole === 'Owner' || !/^(Manager|Employee)$/.test(teamRole))
      throw new Refusal(NOT_ALLOWED, 'Only handing the company over makes another owner');
    other.teamRole = teamRole;
  }
  if (remark !== undefined) found.remark = `${remark}`;
  return {};
});

route('POST', '/market/staff/delete', (ask) => {
  const { accountId } = otherMember(ownAs(ask, 'Owner'), ask.query.id);
  leaveCompany(ask.world, { id: accountId });
  return {};
});

// Invitations, and requests to join.

route('POST', '/market/staff/invite', (ask) => {
  const { world, account, query } = ask;
  const { company } = ownAs(ask, 'Owner', 'Manager');
  const person = personBy(world, query.bindPhone);
  if (!person) throw new Refusal(7001, 'Nobody has registered with this account');
  if (companyOf(world, person) === company) throw new Refusal(7005, 'This person belongs to your company already');
  const isOpen = sentBy(world, account, 'BindMemberRequest').some(
    ({ message, to }) => to === person && message.bindStatus === 'Init',
  );
  if (!isOpen) sendBinding(ask, person, 'BindMemberRequest');
  return {};
});

const JOIN = 'BindTeamRequest';

route('POST', '/market/company/join', (ask) => {
  const { world, account, query } = ask;
  const manager = personBy(world, query.email);
  const role = manager && memberOf(world, manager)?.teamRole;
  if (!manager || !role || role === 'Employee') throw new Refusal(7001, 'Nobody with this address manages a company');
  if (companyOf(world, account)) throw new Refusal(7005, 'You belong to a company already');
  sendRequest(ask, manager, JOIN);
  return {};
});

route('GET', '/market/company/join/state', (ask) => ({ data: requestState(ask, JOIN) }));

route('POST', '/market/request/cancel', withdrawRequest);

/** The path of this service has no login key, so the header is checked. */
route(
  'POST',
  '/api/subaccount/binding',
  ({ world, headers, body }) => {
    const operator = world.accounts.find(({ keys }) => keys.has(`${headers['x-access-key']}`));
    if (!operator || operator.id !== body.operatorId) throw new Refusal(NOT_ALLOWED, 'Only for your own account');
    world.documents.subAccounts = [...(world.documents.subAccounts ?? []), body];
    return { status: 0, err: '' };
  },
  { open: true },
);
