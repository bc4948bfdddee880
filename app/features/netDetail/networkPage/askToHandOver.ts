import { ask } from '#/components/overlay/ask';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { isLedByHomeRouter } from '#/model/devices/leader';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

const DAY = 86400000;

/** Whether an installer has just set up a home's network, and opens it for the first time. */
export const isForItsOwner = (network: NetworkRecord) => {
  const { enterNimboNetTimes = 0, isShared, createTime = 0 } = network;
  return enterNimboNetTimes <= 1 && isLedByHomeRouter(network) && !isShared && Date.now() - createTime < 3 * DAY;
};

export const askToHandOver = (network: NetworkRecord) =>
  ask({
    title: I18n.t('NetInfoDetail.handOverTitle'),
    message: I18n.t('NetInfoDetail.handOverText'),
    buttons: [
      { text: I18n.t('common.doNextTime'), style: 'cancel' },
      { text: I18n.t('NetInfoDetail.handOver'), onPress: () => navigate('NetSend', { network }) },
    ],
  });
