import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { transformDeviceInfo } from '#/core/helpers/deviceInfo';
import { navigate, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { getCommonType } from '#/model/catalog/deviceKinds';
import { DevDetailMeshLink } from '../blocks/DevDetailMeshLink';
import { DevDetailRadio } from '../blocks/DevDetailRadio';
import { DeviceFrame } from './DeviceFrame';

/** What every device has, whatever it is. */
export default function DeviceBasics({ route }: ScreenProps<'DevDetailInfo' | 'WimDetailInfo'>) {
  const page = route.params;
  const { network, fromNimbo, item } = page;
  const { devType } = transformDeviceInfo(item, fromNimbo);
  const isBridge = item.devMode === 'wirelessBridge' || 'bridgeQuality' in item;
  const isWireless = ['AP', 'QO'].includes(getCommonType(item.productType));
  return (
    <DeviceFrame page={page} mayRemove isInterim={route.name === 'DevDetailInfo'}>
      {isWireless ? (
        <>
          <Rows>
            <Row
              title={I18n.t('netInfo.userList')}
              onPress={() => navigate('NetStaInfo', { network, fromNimbo, info: item })}
            />
          </Rows>
          {isBridge ? <DevDetailMeshLink {...{ network, fromNimbo, item }} /> : null}
          <DevDetailRadio {...{ network, fromNimbo, item }} deviceInfo={{ devType, online: 'ON' }} />
        </>
      ) : null}
    </DeviceFrame>
  );
}
