import { route } from '#/services/cloud/cloudCall';
import { getNimbo4Url } from '#/services/cloud/hosts';

/** Where the cloud has the picture of a model. */
export const devicePicture = (model: string): string =>
  getNimbo4Url() + route`/admin/resources/skin/default/images/weixin/deviceImg/${model}.png`;
