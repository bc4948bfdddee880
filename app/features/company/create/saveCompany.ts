import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { type EarlierSave, noteIfAnswered } from '#/core/changes/noteIfAnswered';
import { writeAndVerify } from '#/core/changes/writeAndVerify';
import { Constant } from '#/core/constants/Constant';
import { commonDelay } from '#/core/helpers/time';
import { I18n } from '#/core/text/I18n';
import { getTeamMemberSelf, type Membership, readMembership } from '../membership';
import { addTeam, type Company, updateTeam } from '../teamCalls';

const WRITE_DELAY_MS = 2000;

/** Returns whether the user's company has all these values. */
const isSameCompany = (team: Membership['team'], wantedCompany: Company) =>
  Object.entries(wantedCompany).every(([name, value]) => `${team?.[name as keyof Company] ?? ''}` === `${value}`);

/** Writes the company, and returns it as the cloud has stored it. */
const writeCompany = async (request: () => ReturnType<typeof addTeam>, wantedCompany: Company): Promise<Company> => {
  const reply = await writeAndVerify(
    () => ensureSuccess(request()),
    async () => isSameCompany((await readMembership()).team, wantedCompany),
  );
  await getTeamMemberSelf();
  return reply?.data || wantedCompany;
};

/**
 * Creates the user's company. If an earlier try has created it, only writes what he has corrected since. Throws if he
 * belongs to another company by now.
 */
export const createCompany = async (company: Company, earlierSave: EarlierSave = {}): Promise<Company> => {
  await commonDelay(WRITE_DELAY_MS);
  const { team, teamMember } = await readMembership();
  if (!teamMember?.teamId) {
    return noteIfAnswered(
      earlierSave,
      writeCompany(() => addTeam(company), company),
    );
  }
  if (isSameCompany(team, company)) return company;
  if (earlierSave.isUnanswered) return changeCompany(company);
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
  return writeCompany(() => updateTeam({ ...company, id: `${teamMember.teamId}` }), company);
};
