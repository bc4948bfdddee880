/*
 * Lets an account see and change its company, manage the staff, and invite people or ask to join.
 * The `demand` functions build on each other, from membership to role to the person concerned, and
 * throw a `Refusal`, so handlers call them before they change anything. Changes are made directly
 * to the world's company, member and account objects, where later requests find them. Ids are
 * mostly compared as text, because they can arrive as numbers or strings.
 */
import {
  addCompany,
  type Company,
  companiesOf,
  companyOf,
  contactOf,
  findAccount,
  isDomestic,
  leaveCompany,
  type Member,
  memberOf,
  NOT_ALLOWED,
  requestStateOf,
  requestsFrom,
  sendBinding,
  sendRequest,
  staffRowOf,
  type TeamRole,
  withdrawRequest,
} from '../companies';
import { Refusal, route, type SimulatedCloudRequest } from '../routes';
import type { Doc } from '../world';

// An account's company and its staff.

/** Returns the user's company and his membership. Throws if he has none. */
const demandMembership = ({ world, account }: SimulatedCloudRequest): { company: Company; member: Member } => {
  const company = companyOf(world, account);
  const member = memberOf(world, account);
  if (!company || !member) throw new Refusal(7004, 'You have no company');
  return { company, member };
};

/** Returns the user's company and membership. Throws unless he has one of these roles. */
const demandRole = (request: SimulatedCloudRequest, ...roles: TeamRole[]) => {
  // Someone without a company is refused here with 7004, before roles matter.
  const membership = demandMembership(request);
  if (!roles.includes(membership.member.teamRole))
    throw new Refusal(NOT_ALLOWED, 'Your role in the company does not allow this');
  return membership;
};

/**
 * Both editions answer in the same field, `cityCode`: a region's code, or the first country, which
 * is empty if the company has none. `changeCompany` writes to the same two places.
 */
const cityOf = (request: SimulatedCloudRequest, { cityCode, countries }: Company) =>
  isDomestic(request) ? cityCode : (countries[0] ?? '');

route('GET', '/market/member/self', (request) => {
  const { world, account } = request;
  const company = companyOf(world, account);
  const member = memberOf(world, account);
  if (!company || !member)
    return { data: { team: {}, teamMember: { fullName: account.name, phone: contactOf(request, account) } } };
  // Takes the members and countries out, so that the answer carries just the remaining fields of
  // the company.
  const { members, countries, ...team } = company;
  return {
    data: {
      team: { ...team, cityCode: cityOf(request, company) },
      teamMember: { teamId: `${company.id}`, ...staffRowOf(request, member) },
    },
  };
});

route('POST', '/market/member/self/update', (request) => {
  const { fullName = '' } = request.query;
  // The name within a company and the account's own name are separate: a member's change leaves
  // the account's name as it was.
  const member = memberOf(request.world, request.account);
  if (member) member.fullName = fullName;
  else request.account.name = fullName;
  return { msg: 'Your name is saved' };
});

route('POST', '/market/member/self/delete', (request) => {
  // An owner has to transfer the company first, so leaving can't take its owner away.
  if (demandMembership(request).member.teamRole === 'Owner')
    throw new Refusal(NOT_ALLOWED, 'Hand the company over before you leave it');
  leaveCompany(request.world, request.account);
  return {};
});

/**
 * With a `teamId` it searches all companies and may return undefined, which `staffRowsOf` turns
 * into an empty list. Without one it takes the user's own company and throws if there is none.
 */
const findCompany = (request: SimulatedCloudRequest, teamId: unknown) =>
  teamId ? companiesOf(request.world).find(({ id }) => `${id}` === `${teamId}`) : demandMembership(request).company;

const staffRowsOf = (request: SimulatedCloudRequest): Doc[] =>
  (findCompany(request, request.body.teamId)?.members ?? []).map((member) => staffRowOf(request, member));

/** Pages count from 0. */
const pageOf = <T>(list: T[], { pageIndex = 0, limit = 20 }: Doc) => ({
  count: list.length,
  data: list.slice(Number(pageIndex) * Number(limit), (Number(pageIndex) + 1) * Number(limit)),
});

const answerStaff = (request: SimulatedCloudRequest) => {
  const data = staffRowsOf(request);
  return { count: data.length, data };
};
route('GET', '/market/team/members', answerStaff);
route('POST', '/market/team/members', answerStaff);
route('GET', '/market/staff', answerStaff);
// Finds any part of a phone number. Without a number in the body the whole staff matches, since
// each text contains the empty one.
route('POST', '/market/team/members/search', (request) =>
  pageOf(
    staffRowsOf(request).filter(({ phone }) => `${phone}`.includes(request.body.phone ?? '')),
    request.query,
  ),
);

// Only providers are found, so a company made through `/market/team/add`, an installer, doesn't
// show up here. An empty `cityCode` or name doesn't narrow the search.
route('POST', '/market/company/search', ({ world, query, body: { cityCode, teamName = '' } }) =>
  pageOf(
    companiesOf(world)
      .filter((company) => company.teamType === 'Provider' && (!cityCode || company.countries.includes(cityCode)))
      .filter((company) => company.teamName.toLowerCase().includes(`${teamName}`.toLowerCase()))
      .map(({ id, teamName: name, providerLevel }) => ({ id, teamName: name, providerLevel })),
    query,
  ),
);

/**
 * Changes a company's name, place and phone number. The domestic edition sends the code of a region, the international
 * one the name of a country.
 */
const changeCompany = (request: SimulatedCloudRequest, company: Company) => {
  const { teamName, cityCode, companyPhone = company.companyPhone } = request.body;
  if (!teamName || !cityCode) throw new Refusal(4000, 'A company needs a name and a place');
  Object.assign(company, { teamName, companyPhone });
  // Only the first country is replaced: Spain, Italy with France sent becomes France, Italy.
  if (isDomestic(request)) company.cityCode = `${cityCode}`;
  else company.countries = [`${cityCode}`, ...company.countries.slice(1)];
  return { data: { teamName, cityCode } };
};

route('POST', '/market/team/add', (request) => {
  const { world, account, body } = request;
  if (companyOf(world, account)) throw new Refusal(7005, 'You belong to a company already');
  // `changeCompany` checks this too, but its argument `addCompany` runs first. Without the check
  // here, a refused request would leave a new company behind.
  if (!body.teamName || !body.cityCode) throw new Refusal(4000, 'A company needs a name and a place');
  return changeCompany(
    request,
    addCompany(world, { teamName: body.teamName, teamType: 'Installer' }, [[account, 'Owner']]),
  );
});

route('POST', '/market/team/update', (request) => {
  const { company } = demandRole(request, 'Owner', 'Manager');
  if (`${company.id}` !== `${request.body.id}`) throw new Refusal(NOT_ALLOWED, 'This is not your company');
  return changeCompany(request, company);
});

route('POST', '/market/team/delete', (request) => {
  const { company } = demandRole(request, 'Owner');
  if (`${company.id}` !== request.query.teamId) throw new Refusal(NOT_ALLOWED, 'This is not your company');
  // Puts a new array in place of the old one, which itself stays unchanged.
  request.world.documents.companies = companiesOf(request.world).filter((otherCompany) => otherCompany !== company);
  return {};
});

/** Returns a member of the company. Throws if the account isn't one. */
const demandMember = ({ company }: ReturnType<typeof demandMembership>, userId: unknown) => {
  const foundMember = company.members.find(({ accountId }) => `${accountId}` === `${userId}`);
  if (!foundMember) throw new Refusal(7006, 'This person does not belong to your company');
  return foundMember;
};

/** Returns another member of the company. Throws if `userId` is the user himself. */
const demandOtherMember = (membership: ReturnType<typeof demandMembership>, userId: unknown) => {
  const foundMember = demandMember(membership, userId);
  // Compares objects, not ids, so `memberOf` has to return the very entry that is in
  // `company.members`.
  if (foundMember === membership.member) throw new Refusal(NOT_ALLOWED, 'This can’t be done to yourself');
  return foundMember;
};

route('POST', '/market/team/transfer', (request) => {
  const membership = demandRole(request, 'Owner');
  // `demandOtherMember` throws before either role changes. Afterwards the two roles have moved
  // together, so the company is not left without an owner.
  demandOtherMember(membership, request.query.id).teamRole = 'Owner';
  membership.member.teamRole = 'Manager';
  return {};
});

route('POST', '/market/staff/update', (request) => {
  const { userId, teamRole, remark } = request.body;
  const foundMember = demandMember(demandMembership(request), userId);
  // A remark needs membership only, a new role needs an owner or manager and can't be one's own.
  // Sending the present role counts as no change. A refused role also leaves the remark untouched,
  // because that is saved last.
  if (teamRole && teamRole !== foundMember.teamRole) {
    const other = demandOtherMember(demandRole(request, 'Owner', 'Manager'), userId);
    // The owner can't be demoted here, nor anyone made owner; that takes `/market/team/transfer`.
    if (other.teamRole === 'Owner' || !/^(Manager|Employee)$/.test(teamRole))
      throw new Refusal(NOT_ALLOWED, 'Only handing the company over makes another owner');
    other.teamRole = teamRole;
  }
  if (remark !== undefined) foundMember.remark = `${remark}`;
  return {};
});

route('POST', '/market/staff/delete', (request) => {
  // The owner can't remove himself this way, as `demandOtherMember` refuses the user's own id.
  const { accountId } = demandOtherMember(demandRole(request, 'Owner'), request.query.id);
  leaveCompany(request.world, { id: accountId });
  return {};
});

// Invitations, and requests to join.

route('POST', '/market/staff/invite', (request) => {
  const { world, account, query } = request;
  const { company } = demandRole(request, 'Owner', 'Manager');
  const person = findAccount(world, query.bindPhone);
  if (!person) throw new Refusal(7001, 'Nobody has registered with this account');
  if (companyOf(world, person) === company) throw new Refusal(7005, 'This person belongs to your company already');
  // Inviting someone again while this account's earlier invitation is still in `Init` succeeds
  // without sending a second one.
  const isOpen = requestsFrom(world, account, 'BindMemberRequest').some(
    ({ message, to }) => to === person && message.bindStatus === 'Init',
  );
  if (!isOpen) sendBinding(request, person, 'BindMemberRequest');
  return {};
});

const JOIN = 'BindTeamRequest';

route('POST', '/market/company/join', (request) => {
  const { world, account, query } = request;
  const manager = findAccount(world, query.email);
  const role = manager && memberOf(world, manager)?.teamRole;
  // An unknown address, a person without a company and a mere employee get the same refusal, so
  // the answer doesn't tell them apart.
  if (!manager || !role || role === 'Employee') throw new Refusal(7001, 'Nobody with this address manages a company');
  if (companyOf(world, account)) throw new Refusal(7005, 'You belong to a company already');
  sendRequest(request, manager, JOIN);
  return {};
});

route('GET', '/market/company/join/state', (request) => ({ data: requestStateOf(request, JOIN) }));

route('POST', '/market/request/cancel', withdrawRequest);

/** The path of this service has no login key, so the header is checked. */
route(
  'POST',
  '/api/subaccount/binding',
  ({ world, headers, body }) => {
    const operator = world.accounts.find(({ keys }) => keys.has(`${headers['x-access-key']}`));
    // The key must belong to an account, and `operatorId` must name that same account. The
    // comparison is strict, so the id's type has to match as well.
    if (!operator || operator.id !== body.operatorId) throw new Refusal(NOT_ALLOWED, 'Only for your own account');
    world.documents.subAccounts = [...(world.documents.subAccounts ?? []), body];
    return { status: 0, err: '' };
  },
  { open: true },
);
