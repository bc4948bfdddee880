export { navigationToRealTopo } from './page/navigationToRealTopo';
export { chosenProgram, programsOf } from './page/programs';
export { type RebootOutcome, rebootNetwork } from './page/rebootNetwork';
export { poolsToManage } from './scene/gotoIpManageConf';
export type { DetailWidgetProps } from './widgets/DetailWidgetProps';
export { InputModal, type InputModalProps } from './widgets/InputModal';
export { NetDetailWidgets } from './widgets/NetDetailWidgets';
