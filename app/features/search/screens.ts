import { Urls } from '#/core/constants/Urls';
import { getOpMap } from '#/core/routes';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { getS2b2cUrl } from '#/services/cloud/hosts';
import { getSession, withFields } from '#/services/cloud/pageSession';
import { getWebPages } from '#/services/cloud/webPages';
import { firstWord, type SearchEngine, type SearchItem } from './SearchItem';

type Team = { team?: { teamName?: string; companyName?: string }; fullName?: string; name?: string };

const linkContext = () => {
  const { app, userCenter } = store.getState();
  if (!app.nimboAuth) throw new Error('not logged in');
  const session = getSession();
  const member = (userCenter.teamMembers ?? {}) as Team;
  return {
    ...session,
    staId: app.phoneMac ?? '',
    teamName: member.team?.companyName ?? member.team?.teamName ?? '',
    fullName: member.fullName ?? member.name ?? session.account,
  };
};

/** Web pages that are found like screens of the application. */
export const getWebviewIdxs = (): { name: string; details: string; link: string }[] => {
  const { account, userFlag, key: accessKey, staId, teamName, fullName } = linkContext();
  const { chat, chatAccount, repair } = getWebPages();
  const host = getS2b2cUrl();
  const entries: [name: string, address: string, fields: Parameters<typeof withFields>[1]][] = [
    [
      'onlineService',
      `${chat}/chat/pc/v2/index.html`,
      { sysnum: chatAccount, channelid: 7, partnerid: account, tel: account },
    ],
    [
      'knowledgeBase',
      `${Urls.nimbo4}/adminovra/config/ovraAppIndex#/knowledgeBase`,
      { staId, userFlag, account, accessKey },
    ],
    [
      'repair',
      `${repair}/menu`,
      {
        companyType: 'ovra',
        companyNumber: account,
        enterMenu: 'menuRepair',
        userName: fullName,
        companyName: teamName,
      },
    ],
    ['salesTalk', `${host}/#/talking/talkingIndex`, { userFlag, accessKey, accountId: account, staId }],
    ['presales', `${host}/#/contentCenter/index`, { userFlag, accessKey, accountId: account, staId }],
  ];
  return entries.map(([key, address, fields]) => {
    const name = I18n.t(`Search.pages.${key}`);
    return { name, details: name, link: withFields(address, fields) };
  });
};

const webItem = ({ name, details, link }: ReturnType<typeof getWebviewIdxs>[number]): SearchItem => ({
  name,
  details,
  keywords: [],
  version: 1,
  bigClass: 'op',
  rstType: 'op',
  rst: { level: 1, openMode: 'webview', picUrl: '', picMode: 'local', link },
});

/** The application's own screens, then the web pages, whose `details` hold the word. */
export const screenEngine: SearchEngine = async (words, limit) => {
  const word = firstWord(words).toLowerCase();
  const candidates: SearchItem[] = [...getOpMap().values(), ...getWebviewIdxs().map(webItem)];
  const items = candidates
    .filter(({ details }) => typeof details === 'string' && details.toLowerCase().includes(word))
    .slice(0, limit)
    .map((item) => ({ ...item, inputKeyword: words.join(' ') }));
  return { success: true, bigClass: 'op', items };
};
