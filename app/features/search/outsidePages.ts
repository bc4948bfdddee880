import { settings } from '#/core/settings';
import { getS2b2cUrl } from '#/services/cloud/hosts';

type OutsidePages = {
  /** The customer-service chat, and the number of our account there. */
  chat: string;
  chatAccount: string;
  /** The after-sales service. */
  repair: string;
  /** Articles that the maker publishes. */
  aboutArticle: string;
  knowledgeArticle: string;
  teachingArticle: string;
  /** Where the films for the international edition lie. */
  films: string;
  /** What the code on the page for friends leads to. */
  download: string;
};

/** Pages beside the cloud's own. What a build does not name lies below the cloud's web pages. */
export const getOutsidePages = (): OutsidePages => {
  const given = (settings as { outsidePages?: Partial<OutsidePages> }).outsidePages;
  const host = getS2b2cUrl();
  return {
    chat: `${host}/service`,
    chatAccount: '',
    repair: `${host}/repair`,
    aboutArticle: `${host}/articles/about`,
    knowledgeArticle: `${host}/articles/knowledge`,
    teachingArticle: `${host}/articles/teaching`,
    films: host,
    download: `${host}/download`,
    ...given,
  };
};
