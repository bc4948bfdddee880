import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { writeAndVerify } from '#/core/changes/writeAndVerify';
import { Constant } from '#/core/constants/Constant';
import { commonDelay } from '#/core/helpers/time';
import { I18n } from '#/core/text/I18n';
import { getTeamMemberSelf, type Membership, readMembership } from '../membership';
import { addTeam, type Company, updateTeam } from '../teamCalls';

const WRITE_DELAY_MS = 2000;

const isSame = (team: Membership['team'], wantedCompany: Company) =>
  Object.entries(wantedCompany).every(([name, value]) => `${team?.[name as keyof Company] ?? ''}` === `${value}`);

/** Returns the company as the cloud has stored it. */
const write = async (ask: () => ReturnType<typeof addTeam>, wantedCompany: Company): Promise<Company> => {
  const reply = await writeAndVerify(
    () => ensureSuccess(ask()),
    async () => isSame((await readMembership()).team, wantedCompany),
  );
  await getTeamMemberSelf();
  return reply?.data || wantedCompany;
};

/** What a form has sent. It is kept as long as the form is open. */
export type Sent = { companies?: Company[] };

export const createCompany = async (sent: Sent, company: Company): Promise<Company> => {
  await commonDelay(WRITE_DELAY_MS);
  const { team, teamMember } = await readMembership();
  const { companies = [] } = sent;
  if (!teamMember?.teamId) {
    sent.companies = [...companies, company];
    return write(() => addTeam(company), company);
  }
  // An earlier try has created it, or the user has joined another company meanwhile.
  if (isSame(team, company)) return company;
  if (companies.some((otherCompany) => isSame(team, otherCompany))) return changeCompany(company);
  throw new Error(I18n.t('staffCompany.haveCompany', { name: team?.teamName }));
};

/** Writes what the user has changed, and the rest as it is now. */
export const changeCompany = async (changes: Partial<Company>): Promise<Company> => {
  await commonDelay(WRITE_DELAY_MS);
  const { team = {}, teamMember } = await readMembership();
  if (!teamMember?.teamId) throw new Error(I18n.t('staffCompany.noCompany'));
  const { teamName = '', cityCode = '', companyPhone = '' } = team;
  const phone = Constant.isIntlVersion() ? { companyPhone } : {};
  const company: Company = { teamName, cityCode: `${cityCode}`, ...phone, ...changes };
  return write(() => updateTeam({ ...company, id: `${teamMember.teamId}` }), company);
};
