import { navigate } from '#/core/navigation';
import { getS2b2cUrl } from '#/services/cloud/hosts';
import { withSession } from '#/services/cloud/pageSession';

/** Opens an address, or a path of the cloud's web pages such as "/#/boss". The cloud's own pages get the login. */
export const openWebPage = (title: string, page: string, key?: string): void =>
  navigate('OvraViewCommon', { title, key, url: withSession(page.startsWith('/') ? getS2b2cUrl() + page : page) });
