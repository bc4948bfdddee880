import { Constant } from '#/core/constants/Constant';
import { commonDelay } from '#/core/helpers/time';
import { I18n } from '#/core/text/I18n';
import { readMembership } from '../membership';
import { addTeam, type Company, updateTeam } from '../teamCalls';

/** The cloud is given this time before a company is written. */
const SETTLE = 2000;

/** What the cloud keeps in the end, also when its answer got lost. */
const settled = async (
  { success, msg, data }: Awaited<ReturnType<typeof addTeam>>,
  wanted: Company,
): Promise<Company> => {
  const { team } = (await readMembership().catch(() => undefined)) ?? {};
  if (!success && !isSame(team, wanted)) throw new Error(msg);
  return data || wanted;
};

const isSame = (team: Partial<Record<keyof Company, unknown>> | undefined, wanted: Company) =>
  Object.entries(wanted).every(([name, value]) => `${team?.[name as keyof Company] ?? ''}` === `${value}`);

export const createCompany = async (company: Company): Promise<Company> => {
  await commonDelay(SETTLE);
  const { team, teamMember } = await readMembership();
  if (!teamMember?.teamId) return settled(await addTeam(company), company);
  // An earlier try has made it, unless somebody has taken the user into his company meanwhile.
  if (isSame(team, company)) return company;
  throw new Error(I18n.t('staffCompany.haveCompany', { name: team?.teamName }));
};

/** Changes what the user has changed. The rest goes back as it is by now. */
export const changeCompany = async (changes: Partial<Company>): Promise<Company> => {
  await commonDelay(SETTLE);
  const { team = {}, teamMember } = await readMembership();
  if (!teamMember?.teamId) throw new Error(I18n.t('staffCompany.noCompany'));
  const { teamName = '', cityCode = '', companyPhone = '' } = team;
  const phone = Constant.isIntlVersion() ? { companyPhone } : {};
  const company = { teamName, cityCode: `${cityCode}`, ...phone, ...changes };
  return settled(await updateTeam({ ...company, id: `${teamMember.teamId}` }), company);
};
