import { Constant } from '#/core/constants/Constant';
import { settings } from '#/core/settings';

/** The version-4 platform. */
export const getNimbo4Url = () =>
  Constant.isIntlVersion() ? settings.endpoints.nimbo4Intl : settings.endpoints.nimbo4;

/** The cloud's web pages, whose routes follow "/#/". */
export const getS2b2cUrl = () => settings.endpoints.s2b2c;

/** The back office for real names and publishing. */
export const getTrueNameHost = () => settings.endpoints.trueName;
