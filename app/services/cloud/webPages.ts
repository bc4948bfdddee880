import { settings, type WebPages } from '#/core/settings';
import { getS2b2cUrl } from './hosts';

/**
 * Returns the addresses of the web pages that the application opens. Those that the build's settings don't name are
 * pages of the cloud's own web site, or empty: the site can't replace a program within WeChat, an account number or the
 * way back from WeChat.
 */
export const getWebPages = (): WebPages => {
  const pages = getS2b2cUrl();
  return {
    universalLink: '',
    applicationPicture: `${pages}/pictures/application.png`,
    makerPicture: `${pages}/pictures/maker.png`,
    download: `${pages}/download`,
    sites: { EU: `${pages}/eu`, RU: `${pages}/ru`, AS: `${pages}/as` },
    chat: `${pages}/service`,
    chatAccount: '',
    repair: `${pages}/repair`,
    aboutArticle: `${pages}/articles/about`,
    knowledgeArticle: `${pages}/articles/knowledge`,
    teachingArticle: `${pages}/articles/teaching`,
    shop: `${pages}/articles/shop`,
    helpFilm: `${pages}/s2b2c/#/casePush/videoCommonPlay?mId=choose&publisherId=maker&recId=home`,
    films: pages,
    shortLinks: pages,
    miniProgram: '',
    operations: pages,
    partnerSite: pages,
    printProgram: '',
    printPage: `${pages}/print`,
    ...settings.webPages,
  };
};
