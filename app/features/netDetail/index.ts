export { navigationToRealTopo } from './page/navigationToRealTopo';
export { type RebootOutcome, rebootNetwork } from './page/rebootNetwork';
export type { DetailWidgetProps } from './widgets/DetailWidgetProps';
export { InputModal, type InputModalProps } from './widgets/InputModal';
export { NetDetailWidgets } from './widgets/NetDetailWidgets';
