import { toast } from '#/core/helpers/toast';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { hasSkill } from '#/model/skills/skillNames';
import { addNoticeNavigator } from './alarmOpeners';

const OFFLINE_WARN_TYPE = 1001;

addNoticeNavigator(OFFLINE_WARN_TYPE, async (network) => {
  // `skills` is missing if the network was never opened on this phone.
  if (network.skills && !hasSkill(network.skills, 'offlineCheck')) {
    return toast.showCenterTips(I18n.t('notice.noReason'));
  }
  navigate('NetOffDevInfo', { network: { ...network }, flag: 'FromNimbo', localOnly: false });
});
