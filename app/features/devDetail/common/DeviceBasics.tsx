import { useIsFocused } from '@react-navigation/native';
import { useEffect } from 'react';
import { Notice } from '#/components/screen/Notice';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { transformDeviceInfo } from '#/core/helpers/deviceInfo';
import { navigate, replace, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { getCommonType } from '#/model/catalog/deviceKinds';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { DevDetailMeshLink } from '../blocks/DevDetailMeshLink';
import { DevDetailRadio } from '../blocks/DevDetailRadio';
import { DeviceFrame } from './DeviceFrame';
import { followRestart } from './deviceActions';
import { navigationToGetRoute } from './devicePage';
import { deviceKey, useDevice } from './useDevice';
import { whyOffline } from './whyOffline';

type Names = 'DevDetailInfo' | 'WimDetailInfo';

/** A device that was away gets the page of its own once it is back, and this one has told of the end of a restart. */
const useOwnPage = ({ name, params: page }: ScreenProps<Names>['route']) => {
  const isInFront = useIsFocused();
  const { data: device } = useDevice(page);
  const { data: restart } = useRead([...deviceKey(page), 'restart'], () => followRestart(page));
  const isBack = device?.onlineStatus === 'ON' && page.item.onlineStatus !== 'ON' && restart?.isRunning === false;
  useEffect(() => {
    if (!isBack || !isInFront) return;
    let isLeft = false;
    const item: DeviceRecord = { ...page.item, onlineStatus: 'ON', status: 'ON' };
    void navigationToGetRoute(page.network, item, page.fromNimbo).then((own) => {
      if (!isLeft && own !== name) replace(own, { ...page, item });
    });
    return () => {
      isLeft = true;
    };
  }, [isBack, isInFront, name, page]);
};

/** What every device has, whatever it is. */
export default function DeviceBasics({ route }: ScreenProps<Names>) {
  const t = I18n.t;
  const page = route.params;
  useOwnPage(route);
  const { network, fromNimbo, item } = page;
  const { devType } = transformDeviceInfo(item, fromNimbo);
  const isBridge = item.devMode === 'wirelessBridge' || 'bridgeQuality' in item;
  const isWireless = ['AP', 'QO'].includes(getCommonType(item.productType));
  return (
    <DeviceFrame page={page} mayRemove isInterim={route.name === 'DevDetailInfo'}>
      {(isOnline) => {
        if (!isOnline) {
          return (
            <Notice
              text={t('devDetail.isOffline')}
              action={t('devDetail.why')}
              onAction={() => whyOffline(network, fromNimbo, item)}
            />
          );
        }
        return isWireless ? (
          <>
            <Rows>
              <Row
                title={t('netInfo.userList')}
                onPress={() => navigate('NetStaInfo', { network, fromNimbo, info: item })}
              />
            </Rows>
            {isBridge ? <DevDetailMeshLink {...{ network, fromNimbo, item }} /> : null}
            <DevDetailRadio {...{ network, fromNimbo, item }} deviceInfo={{ devType, online: 'ON' }} />
          </>
        ) : null;
      }}
    </DeviceFrame>
  );
}
