import { useMemo } from 'react';
import { StyleSheet } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { ActivityIndicator } from '#/components/kit/ActivityIndicator';
import { LateNotice } from '#/components/screen/LateNotice';
import { Row } from '#/components/screen/Row';
import { Colors } from '#/core/constants/Colors';
import { macText } from '#/core/helpers/mac';
import type { ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import { hasPortTab } from '#/model/catalog/deviceKinds';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import type { DevicePage } from '../../common/devicePage';
import { RouterPorts } from '../../gateway/KovDetailInfo';
import { type BasicField, BasicInfoBlock } from '../blocks/BasicInfoBlock';
import { CloudDeviceFrame } from '../blocks/CloudDeviceFrame';
import { ConnectivityTimeline } from '../blocks/ConnectivityTimeline';
import { DeviceHeader } from '../blocks/DeviceHeader';
import { DeviceLogBlock } from '../blocks/DeviceLogBlock';
import { DeviceTrafficChart } from '../blocks/DeviceTrafficChart';
import { SystemStatusBlock } from '../blocks/SystemStatusBlock';
import { onlineByState } from '../blocks/timeline';
import { GatewayCounts } from './GatewayCounts';
import { TopTraffic } from './TopTraffic';
import { isLockedOut, useGatewayPasswords } from './useGatewayPasswords';

const tabs = ['devDetailIntl.overview', 'devDetailIntl.portInfo'];

const fields: BasicField[] = ['sn', 'model', 'ipPublic', 'configStatus', 'hardwareVersion', 'firmware'];

type Props = {
  page: DevicePage;
  device: DeviceRecord;
  changePassword: () => void;
  /** The gateway or the cloud is getting a password now. */
  isBusy: boolean;
};

/**
 * The first tab of a gateway's page: what the gateway is, how busy it is, when it was online, its traffic and its log.
 * While it is online, the user can change its password.
 */
function Overview({ page, device, changePassword, isBusy }: Props) {
  const t = I18n.t;
  const isOnline = onlineByState[device.onlineStatus];
  return (
    <>
      <BasicInfoBlock device={device} fields={fields}>
        {isOnline ? (
          <Row
            title={t('devDetailIntl.mgmtPassword')}
            right={
              isBusy ? <ActivityIndicator size="small" /> : <Iconfont name="bianji" size={20} color={Colors.primary5} />
            }
            arrow={false}
            disabled={isBusy}
            onPress={changePassword}
            style={styles.password}
          />
        ) : null}
      </BasicInfoBlock>
      <SystemStatusBlock page={page}>
        <GatewayCounts page={page} isOnline={isOnline} />
      </SystemStatusBlock>
      <ConnectivityTimeline page={page} state={device.onlineStatus} />
      <DeviceTrafficChart page={page} title={t('NetMonitor.vuRate')} />
      <TopTraffic page={page} kind="App" />
      <TopTraffic page={page} kind="Client" />
      <DeviceLogBlock page={page} path="getVULog" />
    </>
  );
}

const headLines = ({ mac = '', localIp = '' }: DeviceRecord) => [
  labelled('MAC', macText(mac)),
  labelled('MGMT IP', localIp),
];

// The card has margins already.
const styles = StyleSheet.create({ password: { paddingHorizontal: 0 } });

/**
 * The page of an enterprise gateway, from the cloud's data. A second tab shows the ports of models that report them. If
 * the cloud has a wrong password for the gateway, a notice lets the user enter the right one.
 */
export default function DevDetailInfoVUEn({ route }: ScreenProps<'DevDetailInfoVUEn'>) {
  const t = I18n.t;
  const { params } = route;
  const page = useMemo(() => ({ ...params, fromNimbo: true }), [params]);
  const { change, verify, isBusy } = useGatewayPasswords(page);
  // Opened on site (not `fromNimbo`), this page has no ports.
  const hasPorts = params.fromNimbo && hasPortTab(params.item.productClass);
  return (
    <CloudDeviceFrame
      page={page}
      tabs={hasPorts ? tabs : undefined}
      head={(device) => (
        <>
          {isLockedOut(device) ? (
            <LateNotice
              text={t('devDetailIntl.lockedOut')}
              action={t('devDetailIntl.enterPassword')}
              onAction={() => void verify()}
            />
          ) : null}
          <DeviceHeader device={device} lines={headLines(device)} />
        </>
      )}
    >
      {(device, tab) =>
        tab ? (
          <RouterPorts page={page} />
        ) : (
          <Overview page={page} device={device} changePassword={() => void change()} isBusy={isBusy} />
        )
      }
    </CloudDeviceFrame>
  );
}
