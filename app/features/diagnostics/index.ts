export { readCheckHistory, removeCheckHistory, saveCheckHistory } from './checkHistory';
export { getDiagnosisNetworkLastState } from './risk/riskCheck';
