import { useHeader } from '#/components/header/useHeader';
import { Notice } from '#/components/screen/Notice';
import { ReadingScreen } from '#/components/screen/ReadingScreen';
import { Skeleton } from '#/components/screen/Skeleton';
import type { ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { COMMUNITY_TAB } from '#/services/cloud/smartCommunity';
import { communityKey } from './community';
import { DeviceFacts } from './DeviceFacts';
import { History } from './History';
import { isWarning, readDevice } from './itemHistory';
import { timeOf } from './timeOf';

/**
 * Shows a device of a residential area, or the one that a warning is about, with the times when it went online and
 * offline.
 */
export default function CommunityItemDetail({ route }: ScreenProps<'CommunityItemDetail'>) {
  const t = I18n.t;
  const { network, detailType, itemInfo } = route.params;
  const kindName = COMMUNITY_TAB.find((tab) => tab.detailType === detailType)?.detailTypeName;
  useHeader({
    title: t('SmartCommunity.detail', { name: kindName ?? t('SmartCommunity.device') }),
    subtitle: network.networkName,
  });
  // A warning and a device may have the same id.
  const key = [...communityKey(network), isWarning(itemInfo) ? 'ofWarning' : 'device', itemInfo.id ?? ''];
  const query = useRead(key, () => readDevice(network, detailType, itemInfo));
  // A device from the list is shown at once, while its current state is read.
  const { data = isWarning(itemInfo) ? undefined : { device: itemInfo } } = query;
  return (
    <ReadingScreen query={{ ...query, data }} failure={t('SmartCommunity.deviceNotFound')} loading={<Skeleton />}>
      {({ device }) =>
        device && (
          <History network={network} kind={detailType} device={device} deviceQuery={query}>
            {isWarning(itemInfo) ? <Notice text={`${itemInfo.warnLog}\n${timeOf(itemInfo.warnCreateTime)}`} /> : null}
            <DeviceFacts kind={detailType} device={device} />
          </History>
        )
      }
    </ReadingScreen>
  );
}
