import { useSelector } from 'react-redux';
import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { Urls } from '#/core/constants/Urls';
import { Employee, Manager, Owner } from '#/core/helpers/roles';
import { appActions } from '#/core/store/actions';
import { isCurrentLogin } from '#/core/store/isCurrentLogin';
import { store } from '#/core/store/store';
import type { StoreState } from '#/core/store/types';
import { useRead } from '#/core/useRead';
import { isCloudAddress } from '#/services/cloud/cloudAddress';
import { cloudCall } from '#/services/cloud/cloudCall';
import { nimbo4MarketGet } from '#/services/cloud/transport';
import { getLogin, type Id, readMarket } from './market';

export type TeamRole = 'Owner' | 'Manager' | 'Employee' | (string & {});

/** The user's membership in a company, as the cloud sends it. Without a company there is no `teamId`. */
export type Membership = {
  team?: {
    teamName?: string;
    teamType?: string;
    providerLevel?: string;
    cityCode?: Id;
    companyCode?: string;
    companyPhone?: string;
  };
  teamMember?: { teamId?: Id; userId?: Id; teamRole?: TeamRole; fullName?: string; phone?: string };
};

const noMembership: Membership = {};

const membershipIn = ({ userCenter }: StoreState) => (userCenter.teamMembers as Membership | null) || noMembership;

/** As it was last read. */
export const getMembership = (): Membership => membershipIn(store.getState());
export const useMembership = (): Membership => useSelector(membershipIn);

/** Returns false until the membership is read: the user may have a company. */
export const useKnowsMembership = (): boolean => useSelector(({ userCenter }: StoreState) => !!userCenter.teamMembers);

export const hasCompanyRole = ({ teamMember }: Membership): boolean =>
  [Owner, Manager, Employee].includes(teamMember?.teamRole ?? '');

const requestMembership = cloudCall(() =>
  readMarket<{ data: Membership | null }>(
    Urls.userManagement.getTeamMemberSelf(...getLogin()),
    'staffCompany.membershipNotRead',
  ),
);

/** Reads the user's membership and stores it. Throws if that fails. */
export const readMembership = async (): Promise<Membership> => {
  const { nimboAuth } = store.getState().app;
  const { data } = await ensureSuccess(requestMembership());
  if (isCurrentLogin(nimboAuth)) store.dispatch(appActions.getTeamMembers(data ?? noMembership));
  return data ?? noMembership;
};

export const useReadMembership = (account: string) => useRead(['company membership', account], readMembership);

/** Like `readMembership`, but keeps the stored membership after a failure. */
export const getTeamMemberSelf = async (): Promise<void> => {
  if (!store.getState().app.nimboAuth) return;
  await readMembership().catch((error) => console.log('staff record not read', error));
};

type Entry = { key?: string; url?: string };

/**
 * Reads how many customers, staff and sales the user has, and puts them into the store. The address for this comes with
 * the content of the home page. Failures are only logged.
 */
export const getProviderMember = async () => {
  const { nimboAuth, homeData } = store.getState().app;
  const list: Entry[] = homeData?.userCenters?.apilist ?? [];
  const url = list.find(({ key }) => key === 'countApi')?.url;
  if (!nimboAuth || !url) return;
  if (!isCloudAddress(url)) return console.log('the address of the counters lies outside the cloud');
  try {
    const address = new URL(url);
    address.searchParams.set('userFlag', nimboAuth.userFlag ?? '');
    address.searchParams.set('accessKey', nimboAuth.key ?? '');
    const { code, data } = await nimbo4MarketGet(address.href, {}, 15000);
    if (code === 0 && isCurrentLogin(nimboAuth)) store.dispatch(appActions.setProviderMember(data));
  } catch (error) {
    console.log('counters not read', error);
  }
};
