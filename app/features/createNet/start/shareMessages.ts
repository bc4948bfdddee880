import type { WechatShareMessage } from '#/components/share/shareToWechat';
import { I18n, numberText } from '#/core/text/I18n';
import { getNimbo4Url } from '#/services/cloud/hosts';
import { withFields } from '#/services/cloud/pageSession';
import { getWebPages } from '#/services/cloud/webPages';
import { rankOf } from './creationTime';

/** Tells friends how quickly the network was set up. */
export const praise = (createNetTakeTime: number): WechatShareMessage => ({
  type: 'news',
  title: I18n.t('createNet.exceedWholeUser', { ratio: numberText(rankOf(createNetTakeTime).ratio) }),
  description: I18n.t('createNet.sevaTarmin'),
  thumbImage: getWebPages().applicationPicture,
  webpageUrl: withFields(`${getNimbo4Url()}/admin/config/configOvraAdvertise`, { createNetTakeTime }),
});

export type Offer = { shareCode: string; groupId?: number };

const fieldsOf = ({ shareCode, groupId }: Offer) => ({ sceneName: 'app', shareCode, groupId });

/** The link in the code that the owner scans. */
export const ownersLink = (offer: Offer): string => withFields(`${getWebPages().shortLinks}/j`, fieldsOf(offer));

/** The same for a chat. It opens the owners' mini program. */
export const ownersCard = (offer: Offer): WechatShareMessage => {
  const { makerPicture, operations, miniProgram } = getWebPages();
  return {
    type: 'miniProgram',
    title: I18n.t('netShare.pomvik'),
    description: I18n.t('netShare.jumpToPomvik'),
    thumbImage: makerPicture,
    webpageUrl: operations,
    userName: miniProgram,
    path: withFields('/pages/index/index', fieldsOf(offer)),
  };
};
