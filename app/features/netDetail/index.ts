export { navigationToRealTopo } from './page/navigationToRealTopo';
export { type RebootOutcome, rebootNetwork } from './page/rebootNetwork';
