import { Urls } from '#/core/constants/Urls';
import { appActions } from '#/core/store/actions';
import { isCurrentLogin } from '#/core/store/isCurrentLogin';
import { store } from '#/core/store/store';
import { isCloudAddress } from '#/services/cloud/cloudAddress';
import { getTrueNameHost } from '#/services/cloud/hosts';
import { commonPost, nimbo4MarketGet } from '#/services/cloud/transport';

const TIMEOUT = 15000;
type Entry = { key?: string; url?: string };

/** The user's membership of a service provider, from the address that the home content names for it. */
export const getProviderMember = async () => {
  const { nimboAuth, homeData } = store.getState().app;
  const list: Entry[] = homeData?.userCenters?.apilist ?? [];
  const url = list.find(({ key }) => key === 'countApi')?.url;
  if (!nimboAuth || !url) return;
  if (!isCloudAddress(url)) return console.log('the membership address lies outside the cloud');
  try {
    const address = new URL(url);
    address.searchParams.set('userFlag', nimboAuth.userFlag ?? '');
    address.searchParams.set('accessKey', nimboAuth.key ?? '');
    const { code, data } = await nimbo4MarketGet(address.href, {}, TIMEOUT);
    if (code === 0 && isCurrentLogin(nimboAuth)) store.dispatch(appActions.setProviderMember(data));
  } catch (error) {
    console.log('provider membership not read', error);
  }
};

/** The user's own record among the staff of his company. */
export const getTeamMemberSelf = async () => {
  const { nimboAuth } = store.getState().app;
  if (!nimboAuth) return;
  try {
    const path = Urls.userManagement.getTeamMemberSelf(nimboAuth.userFlag ?? '', nimboAuth.key ?? '');
    const { code, data } = await nimbo4MarketGet(Urls.nimbo4Intl + path, {}, TIMEOUT);
    if (code === 0 && isCurrentLogin(nimboAuth)) store.dispatch(appActions.getTeamMembers(data));
  } catch (error) {
    console.log('staff record not read', error);
  }
};

let uploadedFor: string | undefined;

/** Binds the social login's data to the account, once for each account in a run. */
export const uploadWechatInfo = async () => {
  const { nimboAuth, userInfo } = store.getState().app;
  const account = nimboAuth?.account;
  if (!account || !userInfo || uploadedFor === account) return;
  try {
    const body = { phone: account, oauthId: userInfo.unionid, type: 'wechat', userInfo };
    const reply = await commonPost(getTrueNameHost(), '/oauth/account/save', body, {}, 8000);
    if (reply.code === 0) uploadedFor = account;
    return { ...reply, success: reply.code === 0 };
  } catch (error) {
    return { success: false, msg: (error as Error).message };
  }
};
