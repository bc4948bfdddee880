/*
 * Asks a bridge for the pair that it belongs to and puts the answer in order. The pair is read
 * first, because the model of its head decides whether a second request, for the work mode, is
 * sent. A missing pair ends in an error, whereas an unsuccessful answer about the work mode only
 * leaves that field undefined.
 */
import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { I18n } from '#/core/text/I18n';
import { LONG_RANGE_BRIDGE_MODELS } from '#/model/catalog/models';
import { pykGetWorkModel } from '#/services/device/bridges/bridgeCare';
import { nbGetWdsInfoBySn } from '#/services/device/bridges/bridgeLists';
import { getRssiQuality } from '#/services/device/bridges/bridgePairs';
import type { BridgeDetail } from '#/services/device/bridges/bridgeRecords';
import { getApInfo, isHead } from '../access/bridgeNames';
import type { useBridge } from '../access/useBridge';

export type BridgePair = {
  /** The one at the recorder comes first. */
  bridges: BridgeDetail[];
  head?: BridgeDetail;
  isLongRange: boolean;
  /** The work mode of a long-range bridge, if it tells. */
  workModel?: string;
};

const withQuality = (bridge: BridgeDetail): BridgeDetail => {
  const rssi = Number(bridge.rssi);
  // A reading that is missing, zero or not a number also counts as 'best', so 'best' doesn't prove
  // that a signal was measured.
  return { ...bridge, linkQuality: isHead(bridge) || !rssi ? 'best' : getRssiQuality(rssi) };
};

/** Reads the pair that the bridge `sn` belongs to. */
export const readPair = async (runAtBridge: ReturnType<typeof useBridge>, sn: string): Promise<BridgePair> => {
  const pair = await runAtBridge(async (weburl, sid) => {
    const { data } = await ensureSuccess(nbGetWdsInfoBySn(weburl, sid, null, sn));
    if (!data?.list_pair) throw new Error(I18n.t('netBridgeMng.getBridgeInfoFailed'));
    return data.list_pair;
  });
  // `map` has made a new array, so sorting leaves the bridge's answer as it was.
  const bridges = pair.map(withQuality).sort((a, b) => Number(isHead(b)) - Number(isHead(a)));
  const head = getApInfo(bridges);
  const isLongRange = !!head && LONG_RANGE_BRIDGE_MODELS.includes(head.dev_type);
  const workModel = isLongRange ? await runAtBridge((weburl, sid) => pykGetWorkModel(weburl, sid, head.sn)) : undefined;
  return { bridges, head, isLongRange, workModel: workModel?.success ? workModel.data?.model : undefined };
};
