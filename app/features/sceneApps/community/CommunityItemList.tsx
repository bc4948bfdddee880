import type { ReactElement } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { Tabs } from '#/components/screen/Tabs';
import { navigate, type ScreenProps, setParams } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { COMMUNITY_TAB, type CommunityDevice, type CommunityKind } from '#/services/cloud/smartCommunity';
import { Buildings } from './Buildings';
import { Cameras } from './Cameras';
import { Gates } from './Gates';

export type KindProps = {
  network: NetworkRecord;
  /** What stays above the devices. */
  top: ReactElement;
  onDevice: (device: CommunityDevice) => void;
};

const views: Record<CommunityKind, (props: KindProps) => ReactElement> = {
  building: Buildings,
  monitor: Cameras,
  gate: Gates,
};

/** Lists the devices of a residential area, one kind at a time. */
export default function CommunityItemList({ route }: ScreenProps<'CommunityItemList'>) {
  const { network, fromNimbo, detailType } = route.params;
  useHeader({ title: I18n.t('SmartCommunity.devices'), subtitle: network.networkName });
  const Devices = views[detailType];
  return (
    <Devices
      network={network}
      top={
        <Tabs
          tabs={COMMUNITY_TAB.map((tab) => ({ value: tab.detailType, label: tab.detailTypeName }))}
          value={detailType}
          onChange={(kind) => setParams(route, { detailType: kind })}
        />
      }
      onDevice={(itemInfo) => navigate('CommunityItemDetail', { network, fromNimbo, detailType, itemInfo })}
    />
  );
}
