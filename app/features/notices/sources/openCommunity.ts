/*
 * Opens the detail page of the community item that an alarm names, with what the cloud knows about
 * it.
 */
import { toast } from '#/core/helpers/toast';
import { navigateByName } from '#/core/navigation';
import { rememberScreen } from '#/core/rememberScreen';
import { I18n } from '#/core/text/I18n';
import { COMMUNITY_TAB, getSmartCommunityItemInfo } from '#/services/cloud/smartCommunity';
import { callInTenant } from '#/services/cloud/tenants';
import { addNoticeNavigator } from './alarmOpeners';

const COMMUNITY_WARN_TYPE = 16001;

addNoticeNavigator(COMMUNITY_WARN_TYPE, async (network, { identityKey }) => {
  const [deviceType, deviceIp] = `${identityKey ?? ''}`.split('-');
  const isHere = rememberScreen();
  const device = { deviceType, deviceIp };
  const reply = await callInTenant(network, () => getSmartCommunityItemInfo(network, device));
  if (!isHere()) return;
  if (!reply.success) return toast.showCenterTips(reply.msg);
  const tab = COMMUNITY_TAB.find(({ nimboType }) => nimboType === deviceType);
  // The cloud may know an item whose type has no tab here, so there is no page for it.
  if (!tab) return toast.showCenterTips(I18n.t('SmartCommunity.unknownClassWarn'));
  navigateByName('CommunityItemDetail', { network, detailType: tab.detailType, itemInfo: reply.itemInfo });
});
