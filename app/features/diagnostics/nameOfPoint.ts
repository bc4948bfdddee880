import { isGivenName } from '#/core/helpers/deviceInfo';

/** Returns an access point's name, or its serial number if it is only called after its model, as many are. */
export const nameOfPoint = (name: string | undefined, model = '', sn = ''): string =>
  name && isGivenName(name) && name !== model ? name : sn;
