/*
 * Registers a remote source that decides from the network's record alone, without a request. The
 * notice leads to the `NetSend` page.
 */
import { Constant } from '#/core/constants/Constant';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { isLedByHomeRouter } from '#/model/devices/leader';
import { addNoticeRemoteHandler } from '../registry/networkNotices';

const HAND_OVER_WARN_TYPE = 1006666;

/** Offers to hand the network of a home router over to its owner. */
addNoticeRemoteHandler((network) => {
  // International versions, networks not led by a home router and shared networks get no offer.
  if (Constant.isIntlVersion() || !isLedByHomeRouter(network) || network.isShared) return [];
  return [
    {
      data: {
        warnType: HAND_OVER_WARN_TYPE,
        warnLevel: 'NORMAL',
        fenglei: 'notice',
        createTime: network.createTime,
        warnTypeDesc: I18n.t('NetSend.title'),
        warnLog: I18n.t('NetSend.sendNetTip'),
      },
      // Opening the page doesn't expire the notice.
      navigateFunc: async () => navigate('NetSend', { network }),
    },
  ];
}, 'NetSend');
