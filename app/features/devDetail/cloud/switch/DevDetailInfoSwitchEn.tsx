import { useMemo } from 'react';
import { LateNotice } from '#/components/screen/LateNotice';
import { transformDeviceInfo } from '#/core/helpers/deviceInfo';
import { navigate, type ScreenProps } from '#/core/navigation';
import { plainModel } from '#/core/productTypes';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { getCommonType } from '#/model/catalog/deviceKinds';
import { isChassis } from '#/model/catalog/fepPanels';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { SwitchPortPanel } from '../../blocks/SwitchPortPanel';
import type { DevicePage } from '../../common/devicePage';
import { deviceKey } from '../../common/useDevice';
import { type BasicField, BasicInfoBlock } from '../blocks/BasicInfoBlock';
import { CloudDeviceFrame } from '../blocks/CloudDeviceFrame';
import { ConnectivityTimeline } from '../blocks/ConnectivityTimeline';
import { DeviceLogBlock } from '../blocks/DeviceLogBlock';
import { DeviceTrafficChart } from '../blocks/DeviceTrafficChart';
import { PortStatusBlock } from '../blocks/PortStatusBlock';
import { CameraPortsBlock } from './CameraPortsBlock';
import { fetchCCTVData, isFaulty, openPort } from './cameraPorts';

const tabs = ['devDetailIntl.overview', 'devDetailIntl.deviceLog'];

const firstFields: BasicField[] = ['sn', 'ipLocal', 'ipPublic', 'configStatus', 'mac', 'model'];
const lastFields: BasicField[] = ['hardwareVersion', 'firmware'];

/**
 * The first tab of a switch's page: what the switch is, when it was online, its ports, and the cameras on them. A
 * notice says how many of these need attention.
 */
function Overview({ page, device }: { page: DevicePage; device: DeviceRecord }) {
  const t = I18n.t;
  const { network, item } = page;
  const { serialNumber: sn, productType, productClass: model } = item;
  const params = { network, sn, device: item, deviceName: transformDeviceInfo(item, true).devname };
  const { data: cameras = [] } = useRead([...deviceKey(page), 'cameras'], () => fetchCCTVData(network, sn));
  const faultCount = cameras.filter(isFaulty).length;
  const isSwitch = getCommonType(productType) === 'SWITCH';
  return (
    <>
      <BasicInfoBlock
        device={device}
        fields={[...firstFields, ...(productType === 'SWITCH' ? [] : ['ssid' as const]), ...lastFields]}
      />
      <ConnectivityTimeline page={page} state={device.onlineStatus} />
      <PortStatusBlock onList={() => navigate('SwitchPortListEn', params)}>
        {isChassis(plainModel(model)) ? null : <SwitchPortPanel page={page} model={model} />}
      </PortStatusBlock>
      {isSwitch ? null : <DeviceTrafficChart page={page} title={t('devDetailIntl.trafficSummary')} />}
      {faultCount ? (
        <LateNotice tone="danger" icon="shuoming" text={`${t('DeviceList.warn')} (${faultCount})`} />
      ) : null}
      {cameras.length ? <CameraPortsBlock ports={cameras} onPress={(port) => openPort(port, params)} /> : null}
    </>
  );
}

/** The page of an enterprise switch, from the cloud's data. A second tab shows its log. */
export default function DevDetailInfoSwitchEn({ route }: ScreenProps<'DevDetailInfoSwitchEn'>) {
  const page = useMemo(() => ({ ...route.params, fromNimbo: true }), [route.params]);
  return (
    <CloudDeviceFrame page={page} tabs={tabs}>
      {(device, tab) => (tab ? <DeviceLogBlock page={page} /> : <Overview page={page} device={device} />)}
    </CloudDeviceFrame>
  );
}
