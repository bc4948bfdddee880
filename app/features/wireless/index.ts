export { getRatioInfo, type RatioInfo } from './channels/analyser';
export { openChannels } from './channels/openChannels';
export { cloudOptimisation } from './cloud/cloudOptimisation';
export { zarSupportInfo } from './oneKey/zarSupportInfo';
export { isTooOldToRoam } from './roaming/tuning/service';
