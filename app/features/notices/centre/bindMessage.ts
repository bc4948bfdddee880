import { Constant } from '#/core/constants/Constant';
import { I18n } from '#/core/text/I18n';
import { labelled, listed } from '#/core/text/phrases';
import type { BindMessage as Entry } from '#/services/cloud/customerBind';

export type BindMessage = Entry & {
  msgType?: string;
  /** Who sent it, as JSON text. */
  msgContent?: string;
  title?: string;
  createTime?: number | string;
  /** "True" once it has been read. */
  haveRead?: string;
  bindStatus?: 'Init' | 'Invalid' | 'Binded' | 'Reject';
};

/** Messages that the user has to answer. */
const requestTypes = ['RequestBind', 'BindTeamRequest', 'BindMemberRequest', 'AuthProviderRequest'];

const isRequest = ({ msgType = '' }: BindMessage) => requestTypes.includes(msgType);

export const isOpenRequest = (message: BindMessage) => isRequest(message) && message.bindStatus === 'Init';

/** An answered request counts as read. */
export const isUnread = (message: BindMessage) =>
  message.haveRead !== 'True' && !(isRequest(message) && /^(Binded|Reject)$/.test(message.bindStatus ?? ''));

const states: Record<string, string> = {
  Invalid: 'userBind.bindCancel',
  Binded: 'userBind.bindHaveAccepted',
  Reject: 'userBind.bindHaveRejected',
};
export const stateOf = ({ bindStatus = 'Init' }: BindMessage) => states[bindStatus] && I18n.t(states[bindStatus]);

const contentOf = ({ msgContent }: BindMessage): Record<string, string | undefined> => {
  try {
    return JSON.parse(msgContent ?? '') ?? {};
  } catch {
    return {};
  }
};

const senderOf = (message: BindMessage) => {
  const { sendFullName = '', sendTeamName: company = '', sendPhone: phone = '' } = contentOf(message);
  const isNameless = Constant.isIntlVersion() && sendFullName.startsWith('unknown');
  return { name: isNameless ? phone : sendFullName, company, phone };
};

const isAboutStaff = ({ msgType = '' }: BindMessage) => msgType.startsWith('BindMember');

/** Returns a line with the company of a customer or provider. */
export const companyLine = (message: BindMessage): string => {
  const { company, phone } = senderOf(message);
  return company && company !== phone && !isAboutStaff(message)
    ? labelled(I18n.t('RegisterIntl.company'), company)
    : '';
};

/** Returns a line that says who has sent the message. */
export const senderLine = (message: BindMessage): string => {
  const { t } = I18n;
  const { name, company: sendTeamName, phone } = senderOf(message);
  const { msgType = '' } = message;
  if (!isAboutStaff(message)) {
    const isNamed = name && name !== phone && !name.startsWith('unknown');
    return labelled(t('userBind.sendMan'), listed(isNamed ? [phone, name] : [phone]));
  }
  const inviteTips = t(msgType === 'BindMemberRequest' ? 'userBind.invitor' : 'userBind.invitee');
  const sendFullName = name || phone;
  if (sendTeamName && sendFullName) return t('userBind.staffBindTips1', { inviteTips, sendTeamName, sendFullName });
  if (sendFullName) return t('userBind.staffBindTips2', { inviteTips, sendFullName });
  return sendTeamName ? t('userBind.staffBindTips3', { inviteTips, sendTeamName }) : '';
};

/** What a refusal means for the sender: with his name, and without it. */
const rejectTips: Record<string, { named: string; nameless: string }> = {
  AuthProviderRequest: { named: 'staffCompany.authRejectTip1', nameless: 'staffCompany.authRejectTip2' },
  BindMemberRequest: { named: 'userBind.bindRejectTip3', nameless: 'userBind.bindRejectTip4' },
};
const commonRejectTips = { named: 'userBind.bindRejectTip1', nameless: 'userBind.bindRejectTip2' };

/** Explains what a refusal means for the sender of a request. */
export const rejectTip = (message: BindMessage): string => {
  const { name: sendFullName } = senderOf(message);
  const { named, nameless } = rejectTips[message.msgType ?? ''] ?? commonRejectTips;
  return sendFullName ? I18n.t(named, { sendFullName }) : I18n.t(nameless);
};
