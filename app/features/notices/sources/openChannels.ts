/*
 * Opens the channel page for an interference alarm, if the network's skills allow it and its main
 * device can be reached.
 */
import { openMainDevice } from '#/components/network/openMainDevice';
import { tell } from '#/components/overlay/tell';
import { toast } from '#/core/helpers/toast';
import { navigate } from '#/core/navigation';
import { reasonOf } from '#/core/reasonOf';
import { rememberScreen } from '#/core/rememberScreen';
import { I18n } from '#/core/text/I18n';
import { hasSkill } from '#/model/skills/skillNames';
import { addNoticeNavigator } from './alarmOpeners';

const INTERFERENCE_WARN_TYPE = 2001;

addNoticeNavigator(INTERFERENCE_WARN_TYPE, async (network) => {
  if (!hasSkill(network.skills, 'channelOptimize')) {
    return tell('common.notice', I18n.t('notice.channelCannotOptimize'));
  }
  const isHere = rememberScreen();
  // A failure becomes a value with a `reason`, which may be empty, so the checks below handle it
  // like any other outcome.
  const access = await openMainDevice(network).catch((error) => ({ reason: reasonOf(error) ?? '' }));
  // Opening the device takes time; a user who has left the screen gets neither message nor page.
  if (!isHere()) return;
  if ('tooOld' in access) return tell('common.notice', I18n.t('notice.mainDevUpgrade'));
  if ('reason' in access) {
    return toast.showCenterTips(I18n.t('netInfo.notOptimizeChannel', { reason: access.reason }), 3000);
  }
  navigate('ChannelOptimize', { network, fromNimbo: true, deviceTunnel: access.tunnel });
});
