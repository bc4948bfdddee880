import { I18n } from '#/core/text/I18n';
import { errorMessage } from '../DeviceError';
import { type DeviceResult, deviceCommand, type Host, type ModuleFields, type Sid } from '../deviceCommand';
import { parseData } from '../parseData';
import { type BridgeSn, isSilent, toBridge, toFailureCode } from './bridgeCall';
import type { BridgeDetail, ShortEntry } from './bridgeRecords';

const expiredText = 'utils.pleaseLogTheDeviceAgain';

const stateOf = (module: string) => ({ method: 'devSta.get', module, form: 'guarded', expired: expiredText }) as const;

/** The links of a single bridge. */
export const nbGetWdsList = deviceCommand((weburl: Host, sid: Sid, sn: BridgeSn = null, longWait?: boolean) => ({
  ...toBridge(weburl, sid, sn, longWait),
  ...stateOf('wds_list'),
}));

export const nbGetWdsListAll = deviceCommand((weburl: Host, sid: Sid, sn: BridgeSn = null, longWait?: boolean) => ({
  ...toBridge(weburl, sid, sn, longWait),
  ...stateOf('wds_list_all'),
  result: parseData<{ list_all?: { list_pair: BridgeDetail[] }[]; total?: number } | undefined>,
}));

export const nbGetWdsStatus = deviceCommand((weburl: Host, sid: Sid, longWait?: boolean, sn: BridgeSn = null) => ({
  ...toBridge(weburl, sid, sn, longWait),
  ...stateOf('wds_status'),
}));

type CallEnd = Pick<DeviceResult, 'code' | 'msg' | 'isUnanswered' | 'isSessionOver'>;

const endOf = ({ code, msg, isUnanswered, isSessionOver }: CallEnd): CallEnd => ({
  code,
  msg: code === 2 ? I18n.t('utils.sessionExpired') : msg,
  ...(isUnanswered && { isUnanswered }),
  ...(isSessionOver && { isSessionOver }),
});

const readPair = deviceCommand((weburl: Host, sid: Sid, sn: BridgeSn, devSn: string, longWait: boolean) => ({
  ...toBridge(weburl, sid, sn, longWait),
  method: 'devSta.get',
  module: 'wds_list_all',
  data: { ...(sn && ({ sn: [sn] } satisfies ModuleFields)), devSn },
  form: 'record',
  result: parseData<{ list_pair?: BridgeDetail[] } | undefined>,
  failure: (error) => ({ code: -2, msg: isSilent(error) ? I18n.t('utils.accessBridgeFailed') : errorMessage(error) }),
}));

/** The pair that contains the bridge `devSn`. Never throws: `code` is 0, or `msg` says why not. */
export const nbGetWdsInfoBySn = async (
  weburl: Host,
  sid: Sid,
  sn: BridgeSn,
  devSn: string,
  longWait = false,
): Promise<CallEnd & { data?: { list_pair?: BridgeDetail[] } }> => {
  const reply = await readPair(weburl, sid, sn, devSn, longWait);
  return { ...endOf(reply), data: reply.data };
};

/** The bridge `sn` of the pair that contains `apSn`. Without `apSn`, of its own pair. */
export const getPykDeviceDetail = async (
  weburl: Host,
  sid: Sid,
  apSn: BridgeSn,
  sn: string,
): Promise<CallEnd & { data?: BridgeDetail }> => {
  const { data, ...end } = await nbGetWdsInfoBySn(weburl, sid, null, apSn || sn, true);
  const pairedBridge = data?.list_pair?.find((bridge) => bridge.sn === sn);
  if (end.code !== 0 || pairedBridge) return { ...end, data: pairedBridge };
  return { code: -1, msg: I18n.t('netBridgeMng.noBridgeInformationFound') };
};

const readLite = deviceCommand((weburl: Host, sid: Sid, sn: BridgeSn, longWait: boolean) => ({
  ...toBridge(weburl, sid, sn, longWait),
  method: 'devSta.get',
  module: 'wds_list_lite',
  form: 'record',
  result: parseData<{ list_all?: { list_pair: ShortEntry[] }[] } | undefined>,
  failure: toFailureCode,
}));

/** The short list of all pairs. Never throws: `msg` says why there is none. */
export const nbGetWdsListLite = async (weburl: Host, sid: Sid, sn: BridgeSn = null, longWait = false) => {
  const reply = await readLite(weburl, sid, sn, longWait);
  return { ...endOf(reply), success: reply.success, data: reply.data };
};
