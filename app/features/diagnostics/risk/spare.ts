import type { RiskGroup } from './riskCheck';
import { risksIn } from './risks';

// Nobody uses these today.

export const countDiagnosisNetworkRiskItem = (list?: RiskGroup[]) => risksIn(list).length;
