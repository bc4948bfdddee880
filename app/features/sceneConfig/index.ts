export { MaskField } from './editors/address/MaskField';
export { withMask } from './editors/address/maskChoice';
export { LimitBlock } from './editors/business/LimitBlock';
export { WifiFields } from './editors/business/WifiFields';
export { CheckedField } from './editors/CheckedField';
export type { PortChoice } from './editors/ports/portChoice';
export { ScenePortSelector } from './editors/ports/ScenePortSelector';
export { SceneQuestionModal } from './editors/SceneQuestionModal';
export { SpeedLimitBlock } from './editors/SpeedLimitBlock';
