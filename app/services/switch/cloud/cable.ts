import { Constant } from '#/core/constants/Constant';
import { Urls } from '#/core/constants/Urls';
import { poll } from '#/core/helpers/poll';
import type { StopFlag } from '#/core/helpers/time';
import { I18n } from '#/core/text/I18n';
import type { CloudRequest } from '#/services/cloud/cloudCall';
import { isPort, type PanelSocket, type ServiceResult, type SwitchPort } from '#/services/switch/SwitchPort';
import { dataOf, switchRead, switchWrite } from './calls';

const { nimboPath } = Urls;

const trigger = switchWrite('utils.triggerCableCheckFail', (sn: string, ports: string) => ({
  method: 'POST',
  route: nimboPath.triggerCableDiagnosis(sn, ports),
  data: {},
  quiet: true,
}));

const readState = switchRead(
  'utils.getDiagnosisStateFail',
  (sn: string): CloudRequest<{ data: { diagnosisStatus?: string } }> => ({
    method: 'GET',
    route: nimboPath.getCableDiagnosis(sn),
  }),
  dataOf,
);

type CableResult = { alias: string; status: string; statusDesc: string };

const readResults = switchRead(
  'utils.getDiagnosisResultFail',
  (sn: string): CloudRequest<{ data: CableResult[] }> => ({ method: 'GET', route: nimboPath.getCableDiagnosisLog(sn) }),
  dataOf,
);

const green = '#52C41A';
const red = '#F5222D';
const orange = '#F2994A';

/** How each state of a cable is shown. */
const states: Record<string, [text: string, explanation: string, color: string]> = {
  normal: ['common.normal', 'utils.cableStateFine', green],
  error: ['utils.error', 'utils.checkAbnormal', red],
  nosupport: ['common.notSupport', 'utils.portNotSupportCableCheck', red],
  short: ['utils.shortCircuit', 'utils.cableShortCircuitTip', red],
  open: ['common.shutdown', 'utils.cableShutdownTip', orange],
  mismatch: ['utils.interference', 'utils.envOrCableReasonTip', red],
};
const stateNames = Object.keys(states);

export type CableState = { statusText: string; statusReleaseText: string; textColor: string };

const textsOf = ([text, explanation, textColor]: [string, string, string]): CableState => ({
  statusText: I18n.t(text),
  statusReleaseText: explanation && I18n.t(explanation),
  textColor,
});

/** How one port's cable is shown. `status` is a key of `states`, or its number from 1. */
export const cableStatus = (
  status: string | number | undefined,
  isMeasuring: boolean,
  portType?: string,
  enable?: string,
): CableState => {
  const knownState = states[stateNames[Number(status) - 1] ?? String(status)];
  const state = textsOf(knownState ?? ['utils.testResult', '', '#8C8C8C']);
  if (isMeasuring) return { ...state, statusText: I18n.t('utils.measuring') };
  if (status && portType === 'portG') return textsOf(['common.notSupport', 'utils.portNotSupportCableCheck', red]);
  if (status && enable === 'false') return textsOf(['common.off', 'utils.portIsOffTip', orange]);
  return state;
};

/** The cloud's service writes Chinese. The international edition shows an English text instead. */
const withoutChinese = (text = '') => {
  if (!Constant.isIntlVersion() || !/[\u4E00-\u9FA5]/.test(text)) return text;
  return text.includes('线缆使用状态良好') ? 'The cables are in good condition.' : 'Cable Common Test';
};

/** Returns the port with the result of its cable, or with the reason why it can't be tested. */
const withResult = (port: SwitchPort, results: CableResult[]): SwitchPort => {
  const { alias, portType, enable } = port;
  const result = results.find((otherResult) => otherResult.alias === alias);
  const isUntestable = portType === 'portG' || enable === 'false';
  const reason = isUntestable ? cableStatus(1, false, portType, enable) : undefined;
  return {
    ...port,
    cableStatus: withoutChinese(reason?.statusText ?? result?.status),
    statusDesc: withoutChinese(reason?.statusReleaseText ?? result?.statusDesc),
    isShowLoading: false,
  };
};

/**
 * Tests through the cloud the cables at some ports of a switch, and returns all ports with the results. `ports`: their
 * names, joined by commas. `rows`: the ports on the switch's front. `limitMs`: how long the test may take. `around`: is
 * called around each request, so that the caller can choose the organisation in the cloud.
 */
export const _setPorCableFromNimbo = async (
  ports: string,
  sn: string,
  rows: PanelSocket[],
  limitMs: number,
  stopFlag: StopFlag,
  around: <T>(request: () => Promise<T>) => Promise<T> = (request) => request(),
): Promise<ServiceResult<SwitchPort[]>> => {
  const failed = (msg?: string) => ({ code: -1, msg: msg || I18n.t('utils.cableCheckFail'), success: false, data: [] });
  const until = Date.now() + limitMs;
  const start = await around(() => trigger(sn, ports));
  // If the test may not have started, the cloud's results may be from an earlier one.
  if (!start.success) return failed(start.isUnanswered ? I18n.t('common.notSeenYet') : start.msg);
  let reason: string | undefined;
  const isOver = (state: Awaited<ReturnType<typeof readState>>) => {
    reason = state.success ? undefined : state.msg;
    return state.success && state.data?.diagnosisStatus === 'COMPLETE';
  };
  if (!(await poll(() => around(() => readState(sn)), isOver, { every: 5000, until, stopFlag }))) return failed(reason);
  const { success, msg, data } = await around(() => readResults(sn));
  if (!success || !data) return failed(msg);
  return { code: 0, msg: '', success: true, data: rows.filter(isPort).map((port) => withResult(port, data)) };
};
