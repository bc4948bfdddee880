import { I18n } from '#/core/text/I18n';

const series: Record<string, string> = { KIV: 'KIV', kiv: 'KIV', VUX: 'VU', vux: 'VU' };

/** Returns the name for a device that has none: its model, or its series if only that is known. */
export const typeLabel = (deviceType: string): string => {
  const name = series[deviceType];
  return name ? I18n.t('common.serials', { name }) : deviceType;
};
