import { I18n } from '#/core/text/I18n';
import { messageOf } from '../DeviceError';
import { deviceCommand, type Host, type Sid } from '../deviceCommand';
import { type BridgeSn, readable, toBridge, unanswered } from './bridgeCall';
import type { BridgeDetail, ShortEntry } from './bridgeRecords';

const ended = 'utils.pleaseLogTheDeviceAgain';

const stateOf = (module: string) => ({ method: 'devSta.get', module, form: 'guarded', expired: ended }) as const;

/** The links of a bridge alone. */
export const nbGetWdsList = deviceCommand((weburl: Host, sid: Sid, sn: BridgeSn = null, longWait?: boolean) => ({
  ...toBridge(weburl, sid, sn, longWait),
  ...stateOf('wds_list'),
}));

export const nbGetWdsListAll = deviceCommand((weburl: Host, sid: Sid, sn: BridgeSn = null, longWait?: boolean) => ({
  ...toBridge(weburl, sid, sn, longWait),
  ...stateOf('wds_list_all'),
  result: readable<{ list_all?: { list_pair: BridgeDetail[] }[]; total?: number } | undefined>,
}));

export const nbGetWdsStatus = deviceCommand((weburl: Host, sid: Sid, longWait?: boolean, sn: BridgeSn = null) => ({
  ...toBridge(weburl, sid, sn, longWait),
  ...stateOf('wds_status'),
}));

const expiredOr = (code: number, msg: string) => (code === 2 ? I18n.t('utils.sessionExpired') : msg);

const readPair = deviceCommand((weburl: Host, sid: Sid, sn: BridgeSn, devSn: string, longWait: boolean) => ({
  ...toBridge(weburl, sid, sn, longWait),
  method: 'devSta.get',
  module: 'wds_list_all',
  data: { ...(sn && { sn: [sn] }), devSn },
  form: 'record',
  result: readable<{ list_pair?: BridgeDetail[] } | undefined>,
  failure: (error) => {
    const isSilent = unanswered(error).code === -1000;
    return { code: -2, msg: isSilent ? I18n.t('utils.accessBridgeFailed') : messageOf(error) };
  },
}));

/** The pair that holds the bridge `devSn`. Never fails: `code` 0, or `msg` says why not. */
export const nbGetWdsInfoBySn = async (
  weburl: Host,
  sid: Sid,
  sn: BridgeSn,
  devSn: string,
  longWait = false,
): Promise<{ code: number; msg: string; data?: { list_pair?: BridgeDetail[] } }> => {
  const { code, msg, data } = await readPair(weburl, sid, sn, devSn, longWait);
  return { code, msg: expiredOr(code, msg), data };
};

/** One bridge of the pair that holds `apSn`. Without it the bridge is looked for by its own number. */
export const getPykDeviceDetail = async (
  weburl: Host,
  sid: Sid,
  apSn: BridgeSn,
  sn: string,
): Promise<{ code: number; msg: string; data?: BridgeDetail }> => {
  const { code, msg, data } = await nbGetWdsInfoBySn(weburl, sid, null, apSn || sn, true);
  const own = data?.list_pair?.find((one) => one.sn === sn);
  if (code !== 0 || own) return { code, msg, data: own };
  return { code: -1, msg: I18n.t('netBridgeMng.noBridgeInformationFound') };
};

const readLite = deviceCommand((weburl: Host, sid: Sid, sn: BridgeSn, longWait: boolean) => ({
  ...toBridge(weburl, sid, sn, longWait),
  method: 'devSta.get',
  module: 'wds_list_lite',
  form: 'record',
  result: readable<{ list_all?: { list_pair: ShortEntry[] }[] } | undefined>,
  failure: unanswered,
}));

/** The short list of all pairs. Never fails: `msg` says why there is none. */
export const nbGetWdsListLite = async (weburl: Host, sid: Sid, sn: BridgeSn = null, longWait = false) => {
  const { success, code, msg, data } = await readLite(weburl, sid, sn, longWait);
  return { success, code, msg: expiredOr(code, msg), data };
};
