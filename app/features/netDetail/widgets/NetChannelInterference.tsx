import { StatCard } from '#/components/screen/StatCard';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { getRatioInfo } from '#/features/wireless';
import { hasSkill } from '#/model/skills/skillNames';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { startTool } from '../toolbox/tools';
import { useTools } from '../toolbox/useTools';
import { type DetailWidgetProps, UNREAD } from './DetailWidgetProps';
import { useUplink } from './useUplink';

const MAX_MEASUREMENT_AGE_MS = 30 * 60000;

/** Returns the cloud's last measurement, or a new one if that is old. */
const measure = async (network: NetworkRecord) => {
  if (!network.nimboGroupId) throw new Error(I18n.t('sync.noSync'));
  const latest = await getRatioInfo(network);
  const isFresh =
    latest.list && Math.abs(Date.now() - new Date(latest.endTime ?? '').getTime()) < MAX_MEASUREMENT_AGE_MS;
  return isFresh ? latest : getRatioInfo(network, true);
};

/**
 * Shows how many access points are seriously disturbed by other Wi-Fis. A press opens the tool that finds better
 * channels.
 */
export function NetChannelInterference({ network, fromNimbo }: DetailWidgetProps) {
  const t = I18n.t;
  const { toolbox, overlay } = useTools({ network, fromNimbo });
  const { cloudFault } = useUplink({ network, fromNimbo });
  const { data, error, isFetching } = useRead(['interference', network.lnid], () => measure(network));
  if (cloudFault) return null;
  const { list, disturbDeviceCount = 0 } = error ? {} : (data ?? {});
  const noteKey = () => {
    if (!list) return isFetching ? 'NetInfoDetail.measuring' : 'NetInfoDetail.interferenceNotRead';
    if (!list.length) return 'NetInfoDetail.noPointsOnline';
    return disturbDeviceCount ? 'NetInfoDetail.pointsDisturbed' : 'NetInfoDetail.noneDisturbed';
  };
  return (
    <>
      <StatCard
        label={t('NetInfoDetail.interference')}
        value={list?.length ? `${disturbDeviceCount}/${list.length}` : UNREAD}
        note={t(noteKey())}
        hasLongNote
        tone={disturbDeviceCount ? 'warning' : undefined}
        onPress={hasSkill(network.skills, 'channelOptimize') ? () => startTool('channelOptimize', toolbox) : undefined}
      />
      {overlay}
    </>
  );
}
