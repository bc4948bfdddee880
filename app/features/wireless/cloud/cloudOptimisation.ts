/*
 * Decides from the cloud's answers where a user who asks for optimisation should go. All waiting
 * happens first; the returned function only navigates or shows a message, so the caller picks the
 * moment. Networks with a controller take a path of their own.
 */
import { tell } from '#/components/overlay/tell';
import { toast } from '#/core/helpers/toast';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { checkRatioConfig, checkRatioConfigAC } from './ratioConfig';

/** For networks with an access controller. */
const controllerOptimisation = async (network: NetworkRecord) => {
  // A missing count is taken as 0, and then the cloud is not asked at all.
  const { onlineAc = 0 } = network;
  if (onlineAc <= 0) return () => toast.show(I18n.t('OptimizeIntl.noACOnline'), 3000);
  const state = await checkRatioConfigAC(network);
  return () =>
    state.success ? navigate('OptimizeNetACEn', { network, rrmDetail: state.rrmDetails }) : toast.show(state.msg, 3000);
};

/**
 * Asks the cloud for the state of its optimisation. Returns a function that opens the right screen or tells the
 * obstacle.
 */
export const cloudOptimisation = async (network: NetworkRecord): Promise<() => void> => {
  if (network.businessType === 'AC') return controllerOptimisation(network);
  const state = await checkRatioConfig(network);
  // This comes before the check for access points, so a run under way can be watched even when
  // none is online.
  if (state.status === 'EXECUTING') return () => navigate('OptimizeNetEn', { network });
  if (state.status === 'ERROR') return () => tell('Common.Notice', state.msg);
  if (network.onlineAp === 0) return () => tell('Common.Notice', I18n.t('OptimizeIntl.noAP'));
  const { isTriggerScanByFirstOnline: optimizeSwitch, optimizeEnable, scene } = state;
  return () => navigate('OptimizeNetSwitchEn', { network, optimizeSwitch, optimizeEnable, scene });
};
