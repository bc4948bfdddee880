import { store } from '#/core/store/store';
import { getSession, withFields } from './pageSession';
import { getWebPages } from './webPages';

type Membership = { team?: { teamName?: string }; teamMember?: { fullName?: string } };

/** The address of the chat with the maker's support, with the user's account. */
export const chatPage = (): string => {
  const { account } = getSession();
  const { chat, chatAccount } = getWebPages();
  const fields = { sysnum: chatAccount, channelid: 7, partnerid: account, tel: account };
  return withFields(`${chat}/chat/pc/v2/index.html`, fields);
};

/** The address of the maker's after-sales service, with the user's name and company. */
export const repairPage = (): string => {
  const { account } = getSession();
  const { team, teamMember } = (store.getState().userCenter.teamMembers ?? {}) as Membership;
  return withFields(`${getWebPages().repair}/menu`, {
    companyType: 'ovra',
    companyNumber: account,
    enterMenu: 'menuRepair',
    userName: teamMember?.fullName || account,
    companyName: team?.teamName,
  });
};
