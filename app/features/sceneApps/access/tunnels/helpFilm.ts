import { getS2b2cUrl } from '#/services/cloud/hosts';
import { getSession, withFields } from '#/services/cloud/pageSession';

/** The film on remote access, by its number and kind among the cloud's. */
export const film = { mId: 273016, type: 'smartSceneVideo' };

export const filmAddress = () =>
  withFields(`${getS2b2cUrl()}/#/casePush/videoCommonPlay`, {
    accountId: getSession().account,
    ...film,
    hideShareAndSwiper: true,
  });
