/*
 * Turns the codes for a member's role and a company's kind into translated names, and gives each
 * kind its badge colour. The tables hold text keys, which are translated at each call, so a change
 * of language needs no new tables. companyLabel picks the lookup for the edition, and both lookups
 * end in labelOf.
 */
import { Colors } from '#/core/constants/Colors';
import { Constant } from '#/core/constants/Constant';
import { CSE, Employee, Guerrilla, Installer, Manager, Owner, Provider, Sale } from '#/core/helpers/roles';
import { I18n } from '#/core/text/I18n';
import type { Membership } from './membership';

const roles: Record<string, string> = {
  [Owner]: 'account.boss',
  [Employee]: 'account.stuff',
  [Manager]: 'account.administrator',
};

/** Returns the name of a role in a company. */
export const _identityName = (teamRole = ''): string => (roles[teamRole] ? I18n.t(roles[teamRole]) : '');

/** The name of a kind of company, and the colour of its badge. */
export type RoleLabel = { rolesName: string; rolesFontBgColor: string };

const kinds: Record<string, [key: string, color: string]> = {
  [Provider]: ['account.channel', Colors.primary5],
  [Installer]: ['account.projectSale', Colors.success5],
  [Guerrilla]: ['account.tavriner', Colors.warning5],
  [Sale]: ['account.tolvarSale', Colors.warning5],
};

/**
 * A kind that isn't in the table arrives here as undefined and gets the default: an empty name,
 * which skips the translation, and the primary colour.
 */
const labelOf = ([key, rolesFontBgColor]: [string, string] = ['', Colors.primary5]): RoleLabel => ({
  rolesName: key && I18n.t(key),
  rolesFontBgColor,
});

export const _identitySaleName = (teamType = ''): RoleLabel => labelOf(kinds[teamType]);

export const _identitySaleNameIntl = (teamType = '', providerLevel?: string): RoleLabel => {
  if (teamType === CSE) return labelOf(['Workshop.CSE', Colors.warning5]);
  if (teamType !== Provider) return _identitySaleName(teamType);
  // Level "One" gives the VAD text; "Two", an empty level and a missing one all give the other
  // text.
  return labelOf([providerLevel === 'One' ? 'account.channelVAD' : 'account.channelOther', Colors.primary5]);
};

/** Returns a company's label in this edition. */
export const companyLabel = ({ teamType, providerLevel }: NonNullable<Membership['team']>): RoleLabel =>
  Constant.isIntlVersion() ? _identitySaleNameIntl(teamType, providerLevel) : _identitySaleName(teamType);
