import { type ReactElement, type ReactNode, useState } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { OnlineStatusTabs } from '#/components/header/OnlineStatusTabs';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { LateNotice } from '#/components/screen/LateNotice';
import { Screen } from '#/components/screen/Screen';
import { StaleNotice } from '#/components/screen/StaleNotice';
import { lineOf, radius, tones } from '#/components/theme';
import { I18n } from '#/core/text/I18n';
import { queryClient } from '#/core/useRead';
import { useInstallation } from '#/features/upgrade';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { isOnlineNow } from '#/model/devices/isOnlineNow';
import type { DevicePage } from '../../common/devicePage';
import { GoneDevice } from '../../common/GoneDevice';
import { RestartButton } from '../../common/RestartButton';
import { deviceKey, useDevice } from '../../common/useDevice';
import { useDeviceActions } from '../../common/useDeviceActions';
import { FocusArea } from './chartFocus';
import { DeviceHeader } from './DeviceHeader';
import { LastKnown } from './LastKnown';

type Props = {
  /** `fromNimbo` has to be true, even if the page was opened on site. */
  page: DevicePage;
  /** Replaces the `DeviceHeader`. */
  head?: (device: DeviceRecord, isRestarting: boolean, isUpdating: boolean) => ReactNode;
  /** The keys of the tabs' texts. Without it, the page has none. */
  tabs?: string[];
  /** Replaces the button that restarts the device. */
  action?: ReactElement;
  /** Draws a tab. `device`: as it is now. */
  children: (device: DeviceRecord, tab: number) => ReactNode;
};

/**
 * The frame of a page that shows a device from the cloud's data. Above the content it shows the device's name and
 * state; the user can rename, restart and remove the device. While the device restarts or installs firmware, or
 * if it can't be read, a notice says so.
 */
export function CloudDeviceFrame({ page, head, tabs, action, children }: Props) {
  const t = I18n.t;
  const { network, item } = page;
  const actions = useDeviceActions(page);
  const { name, rename, remove, isRenaming, isRestarting, isRemoving } = actions;
  const deviceQuery = useDevice(page);
  const device = deviceQuery.data ?? item;
  const isOffline = !isOnlineNow(device) && !isRestarting;
  const isUpdating = !!useInstallation(network, isOffline ? [item.serialNumber] : []).data?.isRunning;
  const [tab, setTab] = useState(0);
  const isNarrow = useWindowDimensions().width < 360;
  const refresh = () => void queryClient.invalidateQueries({ queryKey: deviceKey(page) });

  const isGone = !!deviceQuery.data?.isGone;
  const renameButton = {
    label: t('netInfo.updateDevName'),
    icon: 'pencil',
    disabled: isRenaming || isGone,
    onPress: () => void rename(),
  };
  const refreshButton = { label: t('components.refresh'), icon: 'shuaxin', onPress: refresh };
  useHeader({ title: name, subtitle: network.networkName, right: [renameButton, refreshButton] });
  if (isGone) return <GoneDevice />;

  const foot = [
    <Button
      key="remove"
      style={styles.button}
      textStyle={[styles.remove, isNarrow && styles.small]}
      loading={isRemoving}
      onPress={() => void remove()}
    >
      {t('devDetail.removeFromProject')}
    </Button>,
    action ?? <RestartButton key="restart" {...actions} />,
  ];
  return (
    <Screen foot={foot} refreshing={deviceQuery.isRefetching} onRefresh={refresh}>
      {isRestarting ? <LateNotice tone="primary" icon="restart" text={t('devDetail.restartingText')} /> : null}
      {deviceQuery.error && !isRestarting ? <StaleNotice error={deviceQuery.error} onRetry={refresh} /> : null}
      {isUpdating ? <LateNotice tone="primary" icon="progress-clock" text={t('deviceUpdate.upgrading')} /> : null}
      {isRestarting || isUpdating ? null : <LastKnown page={page} />}
      {head ? head(device, isRestarting, isUpdating) : <DeviceHeader device={device} />}
      {tabs ? (
        <View style={styles.tabs}>
          <OnlineStatusTabs tabs={tabs} activeTab={tab} tabPress={setTab} />
        </View>
      ) : null}
      <FocusArea key={tab}>{children(device, tab)}</FocusArea>
    </Screen>
  );
}

const styles = StyleSheet.create({
  // Keeps the text on one line where possible.
  button: { paddingHorizontal: 2 },
  remove: { color: tones.danger.text },
  // Two lines of this size are as high as the other button.
  small: { fontSize: 14, lineHeight: lineOf(17) },
  tabs: { borderRadius: radius.card, overflow: 'hidden' },
});
