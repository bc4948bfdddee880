import { settings, type WebPages } from '#/core/settings';
import { getS2b2cUrl } from '#/services/cloud/hosts';

/** Addresses on the web beside the cloud's services. What a build does not name lies below the cloud's web pages. */
export const getWebPages = (): WebPages => {
  const pages = getS2b2cUrl();
  return {
    universalLink: '',
    applicationPicture: `${pages}/pictures/application.png`,
    makerPicture: `${pages}/pictures/maker.png`,
    fallbackPage: `${pages}/download`,
    sites: { EU: `${pages}/eu`, RU: `${pages}/ru`, AS: `${pages}/as` },
    ...settings.webPages,
  };
};
