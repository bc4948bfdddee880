import { Urls } from '#/core/constants/Urls';
import { store } from '#/core/store/store';
import { cloudCall, failed, failText } from '#/services/cloud/cloudCall';
import { nimboPostIntl } from '#/services/cloud/transport';
import { askMarket, getLogin, type Id, readMarket } from './market';
import { type StaffList, type StaffMember, staffList } from './teamCalls';

// Unused today.

export const getTeamListByTeamId = cloudCall(
  (teamId: Id) =>
    askMarket<StaffList>(Urls.userManagement.getTeamListUrl(...getLogin()), 'staffCompany.getTeamStaffFail', {
      teamId,
    }),
  staffList,
);

export const getTeamStaff = cloudCall(() =>
  readMarket<{ data: StaffMember }>(
    Urls.userManagement.getTeamStaffUrl(...getLogin()),
    'staffCompany.viewTeamStaffFail',
  ),
);

type SubAccount = { bindPhone: string; name: string; email: string };

/**
 * Makes another account a sub-account of the user's at the partner service, which checks the login key in the header.
 * Returns the service's reply, or what went wrong. Returns undefined if the user isn't signed in.
 */
export const masterAcctBindSubAcct = async ({ bindPhone, name, email }: SubAccount) => {
  const { nimboAuth } = store.getState().app;
  if (!nimboAuth) return undefined;
  const data = { userId: 1, userName: name, businessEmail: email, phoneNumber: bindPhone };
  const request = {
    method: 'POST',
    route: 'api/subaccount/binding?access_token=',
    timeout: 8000,
    data: { ...data, operatorId: nimboAuth.accountId },
  };
  try {
    const headers = { 'x-access-key': nimboAuth.key ?? '' };
    const { status, err } = await nimboPostIntl(Urls.nimboPath.partnerProxy, request, { headers });
    return { status, err };
  } catch (error) {
    console.log('sub-account not bound', error);
    return { ...failed(error), ...failText('staffCompany.addTeamStaffFail') };
  }
};
