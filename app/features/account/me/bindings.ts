import { Urls } from '#/core/constants/Urls';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { type AccountInfo, bindPhoneToAccount, getAccountInfo } from '#/services/cloud/accountInfo';
import type { CloudResult } from '#/services/cloud/cloudCall';
import { wechatBind, wechatUnbind } from '#/services/cloud/wechat';
import { demandDone, refusalOf, Unclear } from '../shared/refusals';
import { authorise, isWechatUsable } from '../signIn/wechatLogin';

type BindingState = 'BIND' | 'UNBIND';
const stateOf = (bound: unknown): BindingState => (bound ? 'BIND' : 'UNBIND');

/** The ways to sign in to the account. */
type Bindings = { wechatState: BindingState; wechatNickname: string; phoneState: BindingState; phone: string };

export const bindingsOf = ({ isBindWechat, wechatNickname, phone = '' }: Partial<AccountInfo>): Bindings => ({
  wechatState: stateOf(isBindWechat),
  wechatNickname: `${wechatNickname ?? ''}`,
  phoneState: stateOf(phone),
  phone,
});

export const bindingsKey = (account = '') => ['accountInfo', account];

export const useBindings = (account?: string) =>
  useRead(bindingsKey(account), async () => {
    const { success, msg, ...info } = await getAccountInfo();
    return { success, msg, ...bindingsOf(info) };
  });

const TAKEN = 1021;

/** Links a phone number to the account. After a lost answer or a refusal, reads whether it is linked. */
export const linkPhone = async (phone: string, captcha: string): Promise<void> => {
  const reply = await bindPhoneToAccount(phone, captcha);
  if (reply.code === 0) return;
  if (reply.code === TAKEN) throw new Error(I18n.t('account.phoneTaken'));
  const account = await getAccountInfo();
  if (account.phone === phone) return;
  if (reply.isUnanswered && !account.success) throw new Unclear();
  demandDone(reply);
};

/** Returns what to tell the user. After a lost answer, reads whether WeChat is linked. */
const resultTextOf = async (reply: CloudResult, newState: BindingState): Promise<string> => {
  const { success, isBindWechat }: Partial<CloudResult<AccountInfo>> = reply.isUnanswered ? await getAccountInfo() : {};
  const isDone = reply.success || (success && stateOf(isBindWechat) === newState);
  return isDone ? I18n.t(newState === 'BIND' ? 'login.wechatBound' : 'login.wechatUnbound') : refusalOf(reply);
};

/** Binds the WeChat user of this phone. Returns what to tell the user. */
export const bindWechat = async (): Promise<string> => {
  trackEvent(eventRecords.evClickWechatBind);
  if (!(await isWechatUsable())) return I18n.t('netShare.notInstalledWeChat');
  const { code, problem } = await authorise('bind');
  if (!code) return problem;
  return resultTextOf(await wechatBind(code, Urls.ovraAppID), 'BIND');
};

export const unbindWechat = async (): Promise<string> => {
  trackEvent(eventRecords.evClickWechatUnBind);
  return resultTextOf(await wechatUnbind(), 'UNBIND');
};
