export { navigationToRealTopo } from './page/navigationToRealTopo';
export { chosenProgram, programsOf } from './page/programs';
export { askForNetwork } from './page/readNetwork';
export { rebootNetwork } from './page/rebootNetwork';
export { poolsToManage } from './programmes/gotoIpManageConf';
