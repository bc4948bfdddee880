import { useSelector } from 'react-redux';
import { Colors } from '#/core/constants/Colors';
import { Urls } from '#/core/constants/Urls';
import { CSE, Employee, Guerrilla, Installer, Manager, Owner, Provider, Sale } from '#/core/helpers/roles';
import { store } from '#/core/store/store';
import type { StoreState } from '#/core/store/types';
import { I18n } from '#/core/text/I18n';
import { type CloudResult, failed } from '#/services/cloud/cloudCall';
import { getNimbo4Url, getTrueNameHost } from '#/services/cloud/hosts';
import { commonPost, nimbo4MarketGet } from '#/services/cloud/transport';

/** Who is signed in. */
export const useLogin = () => useSelector(({ app }: StoreState) => app.nimboAuth);

/** The user's place in a company, as the cloud sends it. */
export type Membership = {
  team?: { teamName?: string; teamType?: string; providerLevel?: string };
  teamMember?: { teamId?: string | number; teamRole?: string; fullName?: string };
};

const none: Membership = {};

export const useMembership = (): Membership =>
  useSelector(({ userCenter }: StoreState) => (userCenter.teamMembers as Membership | null) ?? none);

export const hasCompanyRole = ({ teamMember }: Membership): boolean =>
  [Owner, Manager, Employee].includes(teamMember?.teamRole ?? '');

const roles: Record<string, string> = {
  [Owner]: 'account.boss',
  [Employee]: 'account.stuff',
  [Manager]: 'account.administrator',
};

export const _identityName = (teamRole = ''): string => (roles[teamRole] ? I18n.t(roles[teamRole]) : '');

/** What kind of company it is, and the colour of its badge. */
export type RoleLabel = { rolesName: string; rolesFontBgColor: string };

const kinds: Record<string, [key: string, color: string]> = {
  [Provider]: ['account.channel', Colors.primary5],
  [Installer]: ['account.projectSale', Colors.success5],
  [Guerrilla]: ['account.tavriner', Colors.warning5],
  [Sale]: ['account.tolvarSale', Colors.warning5],
};

const labelOf = ([key, rolesFontBgColor]: [string, string] = ['', Colors.primary5]): RoleLabel => ({
  rolesName: key && I18n.t(key),
  rolesFontBgColor,
});

export const _identitySaleName = (teamType = ''): RoleLabel => labelOf(kinds[teamType]);

export const _identitySaleNameIntl = (teamType = '', providerLevel?: string): RoleLabel => {
  if (teamType === CSE) return labelOf(['Workshop.CSE', Colors.warning5]);
  if (teamType !== Provider) return _identitySaleName(teamType);
  return labelOf([providerLevel === 'One' ? 'account.channelVAD' : 'account.channelOther', Colors.primary5]);
};

const ask = async <R>(path: string, body: object): Promise<CloudResult<R>> => {
  try {
    const reply = await commonPost(getTrueNameHost(), path, body, {}, 8000);
    return { ...reply, success: reply?.code === 0, msg: reply?.msg ?? '' };
  } catch (error) {
    return failed(error) as CloudResult<R>;
  }
};

const askForUser = async <R>(path: string): Promise<CloudResult<R> | undefined> => {
  const phone = store.getState().app.nimboAuth?.account;
  return phone ? ask<R>(path, { phone }) : undefined;
};

export const getBossSystemUserRealname = () => askForUser<{ bigZone: string }>('/user/realname');

export const getBossSystemPublishOrder = () => askForUser<{ found: boolean; rank: number }>('/publish/order');

export type Ranked = { name: string; rank: number };

export const getBossSystemPublishBoard = (bigArea: string, limit: number) =>
  ask<{ results: Ranked[] }>('/publish/board', { bigArea, limit });

/** The user's own request to join a company; `bindStatus` "Init" while nobody has answered it. */
export const getBindBossState = async () => {
  const { nimboAuth } = store.getState().app;
  if (!nimboAuth) return undefined;
  try {
    const path = Urls.userManagement.getbindBossState(nimboAuth.userFlag, nimboAuth.key);
    const { code, msg, data } = await nimbo4MarketGet(getNimbo4Url() + path, {}, 15000);
    return { success: code === 0, msg, data: data as { bindStatus?: string } | undefined };
  } catch (error) {
    console.log('join request not read', error);
    return { success: false, msg: I18n.t('staffCompany.getBindStateFail') };
  }
};
