export { getPriority5Genable } from './balance/bandSteering';
export { getRatioInfo, type RatioInfo } from './channels/analyser';
export { optimisationOpenerFor } from './channels/openChannels';
export { zarSupportInfo } from './oneKey/zarSupportInfo';
export {
  getRoamingFeekback,
  type RoamingFeedback,
  setRoamingFeekbackFinish,
  setRoamingFeekbackRead,
} from './roaming/feedback';
export { isTooOldToRoam } from './roaming/tuning/service';
export { findPoint } from './roaming/walk/accessPoints';
