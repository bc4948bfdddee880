export { navigationToRealTopo } from './networkPage/navigationToRealTopo';
export { chosenProgram, programsOf } from './networkPage/programs';
export { askForNetwork } from './networkPage/readNetwork';
export { rebootNetwork } from './networkPage/rebootNetwork';
export { poolsToManage } from './scene/programmes/gotoIpManageConf';
