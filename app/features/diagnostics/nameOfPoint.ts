import { isGivenName } from '#/core/helpers/deviceInfo';

/** Tells an access point from others of its model, after which many are called. */
export const nameOfPoint = (name: string | undefined, model = '', sn = ''): string =>
  name && isGivenName(name) && name !== model ? name : sn;
