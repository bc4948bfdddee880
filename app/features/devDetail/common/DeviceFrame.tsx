import { type ReactElement, type ReactNode, useEffect, useRef } from 'react';
import { StyleSheet } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { LateNotice } from '#/components/screen/LateNotice';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { StaleNotice } from '#/components/screen/StaleNotice';
import { useWhenInFront } from '#/core/inFront';
import { replace } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { queryClient } from '#/core/useRead';
import { useInstallation, useLocalUpgrade } from '#/features/upgrade';
import { isOnlineNow } from '#/model/devices/isOnlineNow';
import { phoneUpgradesOf } from '#/model/devices/phoneUpgrades';
import { DeviceHead } from './DeviceHead';
import { type DevicePage, pageOf } from './devicePage';
import { GoneDevice } from './GoneDevice';
import { RestartButton } from './RestartButton';
import { UpgradeRow } from './UpgradeRow';
import { deviceKey, useDevice } from './useDevice';
import { useDeviceActions } from './useDeviceActions';
import { hasWebPages, useWebAccess } from './useWebAccess';
import { openWhyOffline } from './whyOffline';

type Props = {
  page: DevicePage;
  /** Whether the page offers to remove the device from its network. */
  mayRemove?: boolean;
  /** This page only stands in for the device's own one, which opens once it can show the device. */
  isInterim?: boolean;
  /** Renews everything on the page but the device itself. Without it, all reads of the page are renewed. */
  onRefresh?: () => void;
  /** Shown while the device is online. */
  children?: ReactNode;
};

/** Once the device is back, repeats the reads that failed while it was offline. */
const useRetryWhenBack = (isOnline: boolean) => {
  const wasOnline = useRef(isOnline);
  useEffect(() => {
    if (isOnline && !wasOnline.current) {
      void queryClient.refetchQueries({ type: 'active', predicate: ({ state }) => state.status === 'error' });
    }
    wasOnline.current = isOnline;
  }, [isOnline]);
};

/**
 * The frame of all device pages: it shows the device's state, and lets the user rename, restart, upgrade and remove it,
 * and open its web pages. `children` are shown while the device is online. While it is offline, a notice offers to find
 * out why, unless it restarts or installs firmware. `fromNimbo`: through the cloud, not on site. `isInterim`: the
 * device's own page replaces this one as soon as it can show the device.
 */
export function DeviceFrame({ page, mayRemove, isInterim = false, onRefresh, children }: Props) {
  const t = I18n.t;
  const { network, fromNimbo, item } = page;
  const key = deviceKey(page);
  const actions = useDeviceActions(page);
  const { name, rename, remove, isRenaming, isRestarting, isRemoving } = actions;
  const webAccess = useWebAccess(page);
  const deviceQuery = useDevice(page);
  const device = deviceQuery.data ?? item;
  const ownPage = isInterim && !isRestarting ? pageOf(device, fromNimbo) : 'DevDetailInfo';
  useWhenInFront(ownPage !== 'DevDetailInfo', () => replace(ownPage, { ...page, item: device }));
  useRetryWhenBack(!deviceQuery.error && isOnlineNow(device));
  const isOnline = isOnlineNow(device) && !isRestarting;
  const refresh = () => {
    // Without `onRefresh`, this renews all reads of the page, because their keys begin alike.
    void queryClient.invalidateQueries({ queryKey: onRefresh ? [...key, 'self'] : key });
    onRefresh?.();
  };

  const upgrade = useLocalUpgrade(item.serialNumber, refresh);
  const isOffline = !isOnline && !isRestarting;
  const installation = useInstallation(network, fromNimbo && isOffline ? [item.serialNumber] : []);
  // After a restart of the application, the phone no longer knows how far the upgrade is.
  const isUnfollowed = isOffline && !upgrade?.isRunning && phoneUpgradesOf(network).includes(item.serialNumber);
  // The device is offline because it installs firmware, not because of a fault.
  const isUpgrading = !!upgrade?.isRunning || isUnfollowed || !!installation.data?.isRunning;

  const refreshButton = { label: t('components.refresh'), icon: 'shuaxin', onPress: refresh };
  const isGone = !!deviceQuery.data?.isGone;
  const renameButton = {
    label: t('netInfo.updateDevName'),
    icon: 'pencil',
    disabled: isRenaming || isGone,
    onPress: () => void rename(),
  };
  useHeader({ title: name, subtitle: network.networkName, right: [renameButton, refreshButton] });
  if (isGone) return <GoneDevice />;

  // On site, only an offline device can be removed.
  const canRemoveNow = !isRestarting && !isUpgrading && (fromNimbo || !isOnline);
  const foot: ReactElement[] = [
    <RestartButton key="restart" {...actions} mayRestart={actions.mayRestart && !isUpgrading} />,
  ];
  if (fromNimbo && hasWebPages(item)) {
    foot.push(
      <Button
        key="web"
        type="primary"
        style={styles.button}
        disabled={!isOnline}
        loading={webAccess.isBusy}
        onPress={() => webAccess.open()}
      >
        {t('devDetail.webAccess')}
      </Button>,
    );
  }
  return (
    <Screen foot={foot} refreshing={deviceQuery.isRefetching} onRefresh={refresh}>
      {isRestarting ? <LateNotice tone="primary" icon="restart" text={t('devDetail.restartingText')} /> : null}
      {deviceQuery.error && !isRestarting ? <StaleNotice error={deviceQuery.error} onRetry={refresh} /> : null}
      <DeviceHead device={device} fromNimbo={fromNimbo} isRestarting={isRestarting} isUpdating={isUpgrading} />
      {isOnline ? children : null}
      {isOffline && !isUpgrading && !installation.isPending ? (
        <LateNotice
          text={t('devDetail.isOffline')}
          action={t('devDetail.why')}
          onAction={() => openWhyOffline(network, fromNimbo, item)}
        />
      ) : null}
      {/* A device that restarts can't be upgraded. */}
      {isUnfollowed || (isRestarting && !isUpgrading) ? null : (
        <UpgradeRow
          page={page}
          device={device}
          isInstalling={isUpgrading}
          installedPercent={upgrade?.isRunning ? upgrade.percent : undefined}
        />
      )}
      {mayRemove && canRemoveNow ? (
        <Rows>
          <Row
            danger
            title={t('devDetail.removeFromProject')}
            disabled={isRemoving}
            onPress={() => void remove()}
            arrow={false}
          />
        </Rows>
      ) : null}
    </Screen>
  );
}

// Keeps the text on one line on narrow phones.
const styles = StyleSheet.create({ button: { paddingHorizontal: 2 } });
