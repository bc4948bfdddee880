/*
 * Builds a controller's page from four tabs inside a common frame. The frame calls the function
 * below with the device and the number of the chosen tab, and gets back that tab's content. The
 * blocks get the same `page`, from which their reads take the network and the device, while the
 * first tab also uses the device that the frame passes.
 */
import { useMemo } from 'react';
import { transformDeviceInfo } from '#/core/helpers/deviceInfo';
import { navigate, type ScreenProps } from '#/core/navigation';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { AcPortPanel } from '../blocks/AcPortPanel';
import {
  type BasicField,
  BasicInfoBlock,
  CloudDeviceFrame,
  ConnectivityTimeline,
  DeviceLogBlock,
  PortStatusBlock,
  SystemStatusBlock,
} from '../cloud';
import type { DevicePage } from '../common/devicePage';
import { AcApStaList } from './AcApStaList';
import { ClientCounts } from './ClientCounts';
import { RemoteWebButton } from './RemoteWebButton';

/**
 * The order has to match the array of elements in `DevDetailInfoACEn`, which is indexed by the
 * tab's position: 0 is the overview, 3 the log.
 */
const tabs = ['devDetailIntl.overview', 'devDetailIntl.ap', 'devDetailIntl.sta', 'devDetailIntl.deviceLog'];

const fields: BasicField[] = [
  'sn',
  'ipLocal',
  'ipPublic',
  'configStatus',
  'mac',
  'model',
  'hardwareVersion',
  'firmware',
];

/** The first tab of a controller's page: what the controller is, how busy it is, its ports, and when it was online. */
function Overview({ page, device }: { page: DevicePage; device: DeviceRecord }) {
  const { network } = page;
  const { serialNumber: sn, productClass: model } = device;
  // The port list gets the record with which this page was opened, `page.item`, and a title
  // derived from it, not the `device` from the frame.
  const openPorts = () => {
    const { devname } = transformDeviceInfo(page.item, true);
    navigate('AcPortListEn', { network, sn, device: page.item, deviceName: devname, timezone: network.timezone });
  };
  return (
    <>
      <BasicInfoBlock device={device} fields={fields} />
      <SystemStatusBlock page={page}>
        <ClientCounts page={page} />
      </SystemStatusBlock>
      <PortStatusBlock onList={openPorts}>
        <AcPortPanel page={page} model={model} />
      </PortStatusBlock>
      <ConnectivityTimeline page={page} state={device.onlineStatus} />
    </>
  );
}

/**
 * The page of an access controller. Further tabs list the access points that it manages, their clients, and its log.
 */
export default function DevDetailInfoACEn({ route }: ScreenProps<'DevDetailInfoACEn'>) {
  // Keeps the same object from render to render while the parameters don't change. Otherwise each
  // render would hand a new `page` to everything below, and effects or memos that depend on it
  // would run again.
  const page = useMemo(() => ({ ...route.params, fromNimbo: true }), [route.params]);
  // All four elements are created, but only the one at `tab` is returned and mounted. So the lists
  // and the log don't run while another tab is open.
  return (
    <CloudDeviceFrame page={page} tabs={tabs} action={<RemoteWebButton key="web" page={page} />}>
      {(device, tab) =>
        [
          <Overview key="overview" page={page} device={device} />,
          <AcApStaList key="ap" page={page} type="ap" />,
          <AcApStaList key="sta" page={page} type="sta" />,
          <DeviceLogBlock key="log" page={page} />,
        ][tab]
      }
    </CloudDeviceFrame>
  );
}
