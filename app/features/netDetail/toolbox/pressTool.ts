import { ask } from '#/components/overlay/ask';
import { tell } from '#/components/overlay/tell';
import { Constant } from '#/core/constants/Constant';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { isMixAP } from '#/model/catalog/deviceKinds';
import { isOffered, isResetFromAfar, missingRightFor, standingsFor, switchOver } from './conditions';
import type { Toolbox } from './Toolbox';
import type { ToolMenuEntry } from './toolMenu';
import { startTool } from './tools';

/**
 * Starts a tool, or says why it can't run. If it runs only on site, or only through the cloud, offers to manage the
 * network that way.
 */
export const pressTool = (tool: ToolMenuEntry, toolbox: Toolbox) => {
  const { network, fromNimbo } = toolbox;
  // "changeDemo" says itself that it works only on site.
  const isHasSkill = tool.key === 'changeDemo' || isOffered(tool, network, fromNimbo);
  trackEvent(eventRecords.evClickToolboxItem, { ...tool, isHasSkill }, { network, fromNimbo });
  if (isHasSkill || isResetFromAfar(tool.key, network, fromNimbo)) return startTool(tool.key, toolbox);
  if (Constant.isIntlVersion() && isMixAP(network)) return tell('common.notice', I18n.t('mixScene.onsitetip2'));
  if (standingsFor(network, fromNimbo)(tool) === 'nowhere') {
    return tell('common.notice', I18n.t('toolBox.networkCannotUseThisFeature'));
  }
  const missingRight = missingRightFor(tool, network, !fromNimbo);
  if (missingRight) return tell('common.notice', missingRight);
  const [cloud, onSite] = [I18n.t('toolBox.cloudMgnt'), I18n.t('toolBox.localMgnt')];
  const [model1, model2] = fromNimbo ? [cloud, onSite] : [onSite, cloud];
  ask({
    title: I18n.t('common.notice'),
    message: I18n.t('toolBox.mgntNote', { model1, model2 }),
    buttons: [
      { text: I18n.t('common.cancel'), style: 'cancel' },
      { text: I18n.t('toolBox.switchover'), onPress: () => switchOver({ ...toolbox, tool: tool.key }) },
    ],
  });
};
