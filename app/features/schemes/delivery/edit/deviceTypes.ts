import { I18n } from '#/core/text/I18n';

/** The types of devices, by their names in the cloud. */
const labels: Record<string, string> = {
  GATEWAY: 'deliveryReport.gateway',
  QO: 'deliveryReport.wirelessRouter',
  SWITCH: 'deliveryReport.switch',
  AP: 'deliveryReport.wirelessAp',
  AC: 'addDevice.ac',
  PYK: 'utils.netBridge',
  OTHER: 'common.other',
};

export const deviceTypes = Object.keys(labels);

export const typeLabel = (type?: string) => {
  const label = labels[type ?? ''];
  return label ? I18n.t(label) : type || I18n.t('common.unknow');
};
