import { tell } from '#/components/overlay/tell';
import { store } from '#/core/store/store';
import type { ChatUser } from '#/core/store/types';
import { I18n } from '#/core/text/I18n';
import { type CloudResult, failed } from '#/services/cloud/cloudCall';
import { getTrueNameHost } from '#/services/cloud/hosts';
import { commonPost } from '#/services/cloud/transport';

// Requests to the back office, which knows users by what they sign in with.

type BackOfficeFields = {
  /** What the user signs in with. */
  phone?: string;
  bigArea?: string;
  limit?: number;
  oauthId?: string;
  type?: 'wechat';
  userInfo?: ChatUser;
};

const postToBackOffice = async <R>(path: string, body: BackOfficeFields): Promise<CloudResult<R>> => {
  try {
    const reply = await commonPost(getTrueNameHost(), path, body, {}, 8000);
    return { ...reply, success: reply?.code === 0, msg: reply?.msg ?? '' };
  } catch (error) {
    return failed(error) as CloudResult<R>;
  }
};

const postForUser = async <R>(path: string): Promise<CloudResult<R> | undefined> => {
  const phone = store.getState().app.nimboAuth?.account;
  return phone ? postToBackOffice<R>(path, { phone }) : undefined;
};

export const getBossSystemUserRealname = () => postForUser<{ bigZone: string }>('/user/realname');

export const getBossSystemPublishOrder = () => postForUser<{ found: boolean; rank: number }>('/publish/order');

export type Ranked = { name: string; rank: number };

export const getBossSystemPublishBoard = (bigArea: string, limit: number) =>
  postToBackOffice<{ results: Ranked[] }>('/publish/board', { bigArea, limit });

let uploadedFor: string | undefined;

/** Binds the data of the WeChat login to the account, once for each account until the application is closed. */
export const uploadWechatInfo = async () => {
  const { nimboAuth, userInfo } = store.getState().app;
  const phone = nimboAuth?.account;
  if (!phone || !userInfo || uploadedFor === phone) return;
  const result = await postToBackOffice('/oauth/account/save', {
    phone,
    oauthId: userInfo.unionid,
    type: 'wechat',
    userInfo,
  });
  if (result.success) uploadedFor = phone;
  return result;
};

/** Real names are no longer checked. */
export const _onGodRealName = (): void => tell('common.notice', I18n.t('realName.closeRealNameMsg'));
