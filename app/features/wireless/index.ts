export { getRatioInfo, type RatioInfo } from './channels/analyser';
