import { I18n } from '#/core/text/I18n';
import { schemeEdition } from './schemeEdition';
import type { GatewayForm } from './schemeRecords';
import { VILLA } from './schemeScenes';

export const MAX_LINE_MBPS = 1000;

/** Returns why the application can't plan this gateway, or an empty text if it can. */
export const beyondGateways = (sceneType: string, { bandwidth, staNumber }: GatewayForm): string => {
  const { villaBandwidth } = schemeEdition();
  const isVilla = sceneType === VILLA;
  const words = (key: string) => I18n.t(`makeSchemes.${key}`, { most: villaBandwidth });
  if (bandwidth > MAX_LINE_MBPS) return words('makeTips1');
  if (isVilla && bandwidth > villaBandwidth) return words('makeTips2');
  if (staNumber > 1200) return words('makeTips3');
  return isVilla && staNumber > 60 ? words('makeTips4') : '';
};
