import { transformDeviceInfo } from '#/core/helpers/deviceInfo';
import type { ScreenProps } from '#/core/navigation';
import { getCommonType } from '#/model/catalog/deviceKinds';
import { DevDetailMeshLink } from '../blocks/DevDetailMeshLink';
import { DevDetailRadio } from '../blocks/DevDetailRadio';
import { DeviceFrame } from './DeviceFrame';
import { PointFigures } from './PointFigures';

/**
 * The page of devices that have no page of their own, or whose own page can't show them now: their state and what can
 * be done with them. For access points and home routers, also their clients, wireless link and radios.
 */
export default function DeviceBasics({ route }: ScreenProps<'DevDetailInfo' | 'WimDetailInfo'>) {
  const page = route.params;
  const { network, fromNimbo, item } = page;
  const { devType } = transformDeviceInfo(item, fromNimbo);
  // The list of devices adds `bridgeQuality` to those with a wireless link.
  const isBridge = item.devMode === 'wirelessBridge' || 'bridgeQuality' in item;
  const isWireless = ['AP', 'QO'].includes(getCommonType(item.productType));
  return (
    <DeviceFrame page={page} mayRemove isInterim={route.name === 'DevDetailInfo'}>
      {isWireless ? (
        <>
          <PointFigures page={page} />
          {isBridge ? <DevDetailMeshLink {...{ network, fromNimbo, item }} /> : null}
          {/* The frame shows this only while the device is online. */}
          <DevDetailRadio {...{ network, fromNimbo, item }} deviceInfo={{ devType, online: 'ON' }} />
        </>
      ) : null}
    </DeviceFrame>
  );
}
