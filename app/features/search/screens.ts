import { Urls } from '#/core/constants/Urls';
import { getOpMap } from '#/core/routes';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { searchTextOf } from '#/core/text/searchTextOf';
import { getS2b2cUrl } from '#/services/cloud/hosts';
import { getSession, withFields } from '#/services/cloud/pageSession';
import { chatPage, repairPage } from '#/services/cloud/supportPages';
import { firstWord, type SearchEngine, type SearchItem } from './SearchItem';

/**
 * Returns the web pages, such as the online service, that the search finds as if they were screens of the application.
 * Their addresses carry the user's session. Throws if he isn't signed in.
 */
export const getWebviewIdxs = (): { name: string; details: string; link: string }[] => {
  const { phoneMac: staId, nimboAuth } = store.getState().app;
  if (!nimboAuth) throw new Error('not logged in');
  const { account, userFlag, key: accessKey } = getSession();
  const session = { userFlag, accessKey, accountId: account, staId };
  const knowledge = `${Urls.nimbo4}/adminovra/config/ovraAppIndex#/knowledgeBase`;
  const pages = {
    onlineService: chatPage(),
    knowledgeBase: withFields(knowledge, { staId, userFlag, account, accessKey }),
    repair: repairPage(),
    salesTalk: withFields(`${getS2b2cUrl()}/#/talking/talkingIndex`, session),
    presales: withFields(`${getS2b2cUrl()}/#/contentCenter/index`, session),
  };
  return Object.entries(pages).map(([key, link]) => {
    const name = I18n.t(`Search.pages.${key}`);
    return { name, details: name, link };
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

/** Searches the `details` of the application's screens, then those of the web pages. */
export const screenEngine: SearchEngine = async (words, limit) => {
  const word = searchTextOf(firstWord(words));
  const candidates: SearchItem[] = [...getOpMap().values(), ...getWebviewIdxs().map(webItem)];
  const items = candidates
    .filter(({ details }) => typeof details === 'string' && searchTextOf(details).includes(word))
    .slice(0, limit)
    .map((item) => ({ ...item, inputKeyword: words.join(' ') }));
  return { success: true, bigClass: 'op', items };
};
