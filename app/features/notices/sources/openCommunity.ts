import { toast } from '#/core/helpers/toast';
import { hasRoute, navigateByName } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { COMMUNITY_TAB, getSmartCommunityItemInfo } from '#/services/cloud/smartCommunity';
import { callInTenant } from '#/services/cloud/tenants';
import { addNoticeNavigator } from './alarmOpeners';
import { whileHere } from './whileHere';

const COMMUNITY = 16001;
const SCREEN = 'CommunityItemDetail';

addNoticeNavigator(COMMUNITY, async (network, { identityKey }) => {
  if (!hasRoute(SCREEN)) return false;
  const [deviceType, deviceIp] = `${identityKey ?? ''}`.split('-');
  await whileHere(
    () => callInTenant(network, () => getSmartCommunityItemInfo(network, { deviceType, deviceIp })),
    ({ success, msg, itemInfo }) => {
      if (!success) return toast.showCenterTips(msg);
      const tab = COMMUNITY_TAB.find(({ nimboType }) => nimboType === deviceType);
      if (!tab) return toast.showCenterTips(I18n.t('SmartCommunity.unknownClassWarn'));
      navigateByName(SCREEN, { network, detailType: tab.detailType, itemInfo });
    },
  );
});
