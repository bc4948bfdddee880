import { I18n } from '#/core/text/I18n';

const series: Record<string, string> = { KIV: 'KIV', kiv: 'KIV', VUX: 'VU', vux: 'VU' };

/** What a device without a name is called: its model, or the series where only that is known. */
export const typeLabel = (deviceType: string): string => {
  const name = series[deviceType];
  return name ? I18n.t('common.serials', { name }) : deviceType;
};
