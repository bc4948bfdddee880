import { I18n } from '#/core/text/I18n';
import { nbGetSysinfo, nbPingIpTool } from '#/services/device/bridges/bridgeCare';
import type { RunAtBridge } from '../projects/olderBridge';

/** Returns whether an address answers a ping from the bridge. */
export const pingFrom = (runAtBridge: RunAtBridge, ip: string): Promise<boolean> =>
  runAtBridge(async (weburl, sid) => {
    const { serial_num } = await nbGetSysinfo(weburl, sid, true);
    if (!serial_num) throw new Error(I18n.t('netBridgeMng.noSNTip'));
    return nbPingIpTool(weburl, sid, serial_num, ip, true);
  });
