import { type CloudRequest, cloudCall, type GroupId, route } from '#/services/cloud/cloudCall';

// The cloud checks a network for risks, and can repair some of them. These calls have to be made in the network's
// tenant.

/** A network's latest check. `state` is "FINISH" when it is over. All fields are absent if there was none. */
export type LastCheck = {
  state?: string;
  /** Milliseconds since the epoch. */
  createTime?: number;
  networkDiagnosisId?: string;
};

/** `state` is "WAIT", "RUNNING", "OK", "RISK", or another word if the item could not be checked. */
type CheckItem = { name: string; state: string };

export type CheckProgress = LastCheck & {
  /** 0 to 100. */
  finishPercent: number;
  checkItemGroupList: { name: string; itemList?: CheckItem[] }[];
};

export type RiskItem = {
  name: string;
  resultDesc?: string;
  riskDeviceCount?: number;
  suggestion?: string;
  /** What the cloud can repair. */
  supportFixList?: object[];
  unSupportFixList?: { sn: string; resultState: string; suggestion?: string }[];
  /** "START", "FINISH" or "FAILED". */
  fixState?: string;
};

export type RiskGroup = { itemList?: RiskItem[] };

export type RepairProgress = {
  /** How many repairs are still running. */
  fixCount: number;
  failedCount: number;
  list: RiskItem[];
};

const basePath = '/service/api/networkdiagnosis';

export const getDiagnosisNetworkLastState = cloudCall(
  (groupId: GroupId): CloudRequest<LastCheck> => ({
    method: 'GET',
    route: `${basePath}${route`/group/${groupId}/last?access_token=`}`,
  }),
);

/** Starts a check. Returns the running one if there is one already. */
export const startDiagnosisNetwork = cloudCall(
  (groupId: GroupId): CloudRequest<LastCheck> => ({
    method: 'POST',
    route: `${basePath}${route`/group/${groupId}/start?access_token=`}`,
    data: {},
  }),
);

export const getDiagnosisNetworkProgress = cloudCall(
  (networkDiagnosisId: string): CloudRequest<CheckProgress> => ({
    method: 'GET',
    route: `${basePath}${route`/${networkDiagnosisId}/progress?access_token=`}`,
  }),
);

export const getDiagnosisNetworkResult = cloudCall(
  (networkDiagnosisId: string, risksOnly: boolean, withSuggestions: boolean): CloudRequest<{ list: RiskGroup[] }> => ({
    method: 'GET',
    route: `${basePath}${route`/${networkDiagnosisId}/result?risks_only=${`${risksOnly}`}&suggestions=${`${withSuggestions}`}&access_token=`}`,
  }),
);

/** Lets the cloud repair all that it can. */
export const fixAllDiagnosisRisk = cloudCall(
  (networkDiagnosisId: string): CloudRequest => ({
    method: 'POST',
    route: `${basePath}${route`/${networkDiagnosisId}/fix?access_token=`}`,
    data: {},
  }),
);

export const getFixRiskStateCount = cloudCall(
  (networkDiagnosisId: string): CloudRequest<RepairProgress> => ({
    method: 'GET',
    route: `${basePath}${route`/${networkDiagnosisId}/fix/state?access_token=`}`,
  }),
);
