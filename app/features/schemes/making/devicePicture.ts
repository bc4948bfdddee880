import { route } from '#/services/cloud/cloudCall';
import { getNimbo4Url } from '#/services/cloud/hosts';

/** Returns the address of a model's picture in the cloud. */
export const devicePicture = (model: string): string =>
  getNimbo4Url() + route`/admin/resources/skin/default/images/weixin/deviceImg/${model}.png`;
