import type { ReactElement, ReactNode } from 'react';
import { StyleSheet } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Notice } from '#/components/screen/Notice';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { space } from '#/components/theme';
import { I18n } from '#/core/text/I18n';
import { queryClient, useRead } from '#/core/useRead';
import { getDeviceInfo } from '#/model/devices/getDevicesList';
import { DeviceHead } from './DeviceHead';
import type { DevicePage } from './devicePage';
import { UpgradeRow } from './UpgradeRow';
import { deviceKey, useDeviceActions } from './useDeviceActions';
import { useWebAccess } from './useWebAccess';

/** Switches with pages of their own take no orders from the network's main device. */
const takesOrders = ({ fromNimbo, item }: DevicePage) => fromNimbo || !['LOQ', 'SWITCH'].includes(item.productType);

type Props = {
  page: DevicePage;
  mayRemove?: boolean;
  /** As a function it is told whether the device is there now, which the list that led here may not know. */
  children?: ReactNode | ((isOnline: boolean) => ReactNode);
};

/** What all device pages have in common: whether the device is there, and what can be done with it. */
export function DeviceFrame({ page, mayRemove, children }: Props) {
  const t = I18n.t;
  const { network, fromNimbo, item } = page;
  const key = deviceKey(page);
  const { name, rename, restart, remove, isRenaming, isRestarting, isRemoving } = useDeviceActions(page);
  const web = useWebAccess(page);
  const self = useRead([...key, 'self'], () => getDeviceInfo(network, fromNimbo, item.serialNumber));
  const device = self.data?.code === 0 ? { ...item, ...self.data.data } : item;
  const isOnline = device.onlineStatus === 'ON' && !isRestarting;
  const refresh = () => void queryClient.invalidateQueries({ queryKey: key });

  const renew = { label: t('components.refresh'), icon: 'shuaxin', onPress: refresh };
  const edit = {
    label: t('netInfo.updateDevName'),
    icon: 'pencil',
    disabled: isRenaming,
    onPress: () => void rename(),
  };
  const mayAct = takesOrders(page);
  useHeader({ title: name, subtitle: network.networkName, right: mayAct ? [edit, renew] : renew });

  const foot: ReactElement[] = [];
  if (mayAct) {
    foot.push(
      <Button key="restart" disabled={!isOnline} loading={isRestarting} onPress={() => void restart()}>
        {t('devDetail.restart')}
      </Button>,
    );
  }
  if (fromNimbo) {
    foot.push(
      <Button
        key="web"
        type="primary"
        style={styles.button}
        disabled={!isOnline}
        loading={web.isBusy}
        onPress={() => web.open()}
      >
        {t('devDetail.webAccess')}
      </Button>,
    );
  }
  return (
    <Screen foot={foot.length ? foot : undefined} refreshing={self.isRefetching} onRefresh={refresh}>
      {isRestarting ? <Notice tone="primary" icon="restart" text={t('devDetail.restartingText')} /> : null}
      <DeviceHead device={device} fromNimbo={fromNimbo} isRestarting={isRestarting} />
      {children instanceof Function ? !isRestarting && children(isOnline) : children}
      <UpgradeRow page={page} device={device} />
      {mayRemove && (fromNimbo || !isOnline) ? (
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

// On a narrow phone the words still stand on one line.
const styles = StyleSheet.create({ button: { paddingHorizontal: space.s } });
