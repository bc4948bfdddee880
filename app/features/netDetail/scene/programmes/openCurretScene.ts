import { Constant } from '#/core/constants/Constant';
import { appEvents } from '#/core/events';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { isMixSceneRoute } from '#/model/catalog/deviceKinds';
import { isKnown, jumpToApplyConf } from './jumpToApplyConf';
import { type Launch, type NextStep, planOf, refuseWith } from './launching';

/** Starts a programme. Returns what the user sees next. */
export const openCurretScene = async (launch: Launch): Promise<NextStep> => {
  const { network, fromNimbo, program } = launch;
  try {
    if (Constant.isIntlVersion() && isMixSceneRoute(network.layers))
      return refuseWith(I18n.t('mixScene.egressSceneTips1'));
    if (!isKnown(program.key)) return refuseWith(I18n.t('NetSceneSmart.unSupportSceneProgram'));
    const attributes = { ...program, plan: planOf(program.key) };
    trackEvent(eventRecords.evOpenSceneProject, attributes, { network, fromNimbo });
    return await jumpToApplyConf(launch);
  } finally {
    // The button of the introduction waits for this, even after an error.
    appEvents.emit('triggerSetbuttonStatus', { unable: false });
  }
};
