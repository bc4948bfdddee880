import { Urls } from '#/core/constants/Urls';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { cloudCall, given, type Reply } from '#/services/cloud/cloudCall';
import { askMarket, getLogin, type Id, readMarket } from './market';
import type { TeamRole } from './membership';

// Companies and their members.

const urls = Urls.userManagement;

/** A member of a company. */
export type StaffMember = {
  userId: Id;
  /** Begins with "unknown" if he has given no name. */
  fullName: string;
  /** What he signs in with: a mail address, or in the domestic edition a phone number. */
  phone: string;
  teamRole: TeamRole;
  /** The company's note about him. */
  remark?: string;
};

export type StaffList = { count: number; data: StaffMember[] };
export const staffList = ({ code, msg, count, data }: Reply<StaffList>) => ({
  code,
  msg,
  count: count ?? 0,
  data: data ?? [],
});
const STAFF_NOT_READ = 'staffCompany.getTeamStaffFail';

/** The members of the user's own company, with its owner. */
export const getTeamList = cloudCall(
  () => readMarket<StaffList>(urls.getTeamListUrl(...getLogin()), STAFF_NOT_READ),
  staffList,
);

/** Pages count from 0. */
export type Search = { searchText?: string; pageIndex?: number; pageSize?: number };
const pageOf = ({ pageIndex, pageSize }: Search) => given('&pageIndex=', pageIndex) + given('&limit=', pageSize);

export const getTeamListByTeamIdPage = cloudCall((teamId: Id, search: Search) => {
  const body = search.searchText ? { teamId, phone: search.searchText } : { teamId };
  return askMarket<StaffList>(urls.getTeamListFuzzyUrl(...getLogin()) + pageOf(search), STAFF_NOT_READ, body);
}, staffList);

export type CompanyRow = { id: Id; teamName: string; providerLevel?: string };

/** The distributors of the user's country. */
export const getCompanyByCountry = cloudCall((search: Search) => {
  const body: Partial<Company> = { cityCode: store.getState().app.nimboAuth?.address, teamName: search.searchText };
  const route = urls.getCompanyByCountry(...getLogin()) + pageOf(search);
  return askMarket<{ data: CompanyRow[]; count: number }>(route, 'staffCompany.companiesNotRead', body);
});

/** `cityCode`: in the domestic edition a code of the region table, else the name of a country. */
export type Company = { teamName: string; cityCode: string; companyPhone?: string };

export const addTeam = cloudCall((company: Company) =>
  askMarket<{ data: Company }>(urls.addTeamUrl(...getLogin()), 'staffCompany.addTeamFail', company),
);

export const updateTeam = cloudCall((company: Company & { id: string }) =>
  askMarket<{ data: Company }>(urls.updateTeamUrl(...getLogin()), 'staffCompany.updateTeamFail', company),
);

export const deleteTeam = cloudCall((teamId: Id) =>
  askMarket(urls.deleteTeamUrl(...getLogin(), teamId), 'staffCompany.deleteTeamFail'),
);

/** Makes another member the company's owner. */
export const transferTeam = cloudCall((userId: Id) =>
  askMarket(urls.transferTeamUrl(...getLogin(), userId), 'staffCompany.removeTeamFail'),
);

/** Invites a person into the company by what he signs in with. */
export const addMember = cloudCall(
  ({ bindPhone }: { bindPhone: string }) =>
    askMarket(urls.addMemberUrl(...getLogin(), bindPhone), 'staffCompany.addTeamStaffFail'),
  // If the answer has no text, its code decides which one the user reads.
  ({ code, msg }) => ({
    code,
    msg: msg || I18n.t(code === 0 ? 'staffCompany.inviteStaffSuccess' : 'staffCompany.addTeamStaffFail'),
  }),
);

/** Changes a member's role, or the note about him. */
export const updateTeamStaff = cloudCall((member: Pick<StaffMember, 'userId'> & Partial<StaffMember>) =>
  askMarket(urls.updateTeamStaffUrl(...getLogin()), 'staffCompany.updateTeamStaffFail', member),
);

export const deleteTeamStaff = cloudCall((userId: Id) =>
  askMarket(urls.deleteTeamStaffUrl(...getLogin(), userId), 'staffCompany.deleteTeamStaffFail'),
);

/** Changes the user's own name in the company. */
export const updateTeamMemberSelf = cloudCall((name: string) =>
  askMarket(urls.updateTeamMemberSelfUrl(...getLogin(), name), 'staffCompany.updateUserfailTips'),
);

/** Removes the user from his company. */
export const deleteSelf = cloudCall(() =>
  askMarket(urls.deleteSelfUrl(...getLogin()), 'staffCompany.deleteTeamSelfFail'),
);
