import { Constant } from '#/core/constants/Constant';
import { Urls } from '#/core/constants/Urls';
import { store } from '#/core/store/store';
import { outside } from '#/core/telemetry/outside';
import type { LogEvent } from '#/core/telemetry/userLogData';
import { getAppVersion } from '#/platform/phone';

type Module = { moduleName: string };
type GroupId = number | string | null;

/**
 * Reports to the cloud what the user has done, for its log of operations. Only in the international editions. Doesn't
 * wait for the answer, and ignores failures.
 */
const sendOperation = (
  stage: string,
  type: string,
  { moduleName }: Module,
  event: string,
  remark: string,
  groupId?: GroupId,
) => {
  if (!Constant.isIntlVersion()) return;
  const login = store.getState().app.nimboAuth;
  const data = {
    account: login?.account ?? 'NA',
    accountId: login?.accountId ?? 0,
    groupId: groupId || 0,
    oprStage: stage,
    oprType: type,
    oprModule: moduleName,
    oprEvent: event,
    remark,
    source: `App${getAppVersion()}`,
    country: `${login?.continent ?? ''}#app language: ${login?.language || 'no login'}`,
  };
  const request = { method: 'POST', route: '/service/api/cloudapp/operation/add', data, timeout: 8000 };
  console.log('operation log', moduleName, event);
  outside.nimboPostIntl?.(Urls.nimboPath.nimbo4IntlProxy, request, {}, 10000, true).catch(() => {});
};

/** Reports an operation outside of a network. `variant` says which form was used of a page that has two. */
export const userLogOperation = (module: Module, event: LogEvent, groupId: GroupId = 0, variant = '', suffix = '') => {
  const isNew = variant && !variant.includes('old_');
  const text = isNew ? event.oprEventE : event.oprEvent;
  sendOperation('preSale', 'operation', module, text, (isNew ? event.remarkE : event.remark) + suffix, groupId);
};

/** Returns a function that reports operations at a network. */
const reportOf =
  (stage: string, type: string) =>
  (module: Module, { oprEvent, remark }: LogEvent, groupId?: GroupId, lnid?: string | null) =>
    sendOperation(stage, type, module, oprEvent, lnid ? `${remark}, network ${lnid}` : remark, groupId);

export const userLogConfig = reportOf('deploy', 'config');
export const userLogMaint = reportOf('maintain', 'maintenance');
export const userLogMonitoring = reportOf('maintain', 'monitoring');
export const userLogShare = reportOf('maintain', 'share');

/** Reports the end of a network's creation, with the seconds that it took. */
export const userLogConfigSON = (module: Module, event: LogEvent, seconds: number, networkName: string) =>
  sendOperation('deploy', 'config', module, event.oprEvent, `${event.remark}, ${networkName}, ${seconds} s`);
