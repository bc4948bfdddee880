import { Notice } from '#/components/screen/Notice';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { navigate, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { getCommonType } from '#/model/catalog/deviceKinds';
import { DeviceFrame } from './DeviceFrame';
import { RadioRows } from './RadioRows';
import { whyOffline } from './whyOffline';

type Names =
  | 'DevDetailInfo'
  | 'DevDetailInfoEn'
  | 'DevDetailInfoACEn'
  | 'DevDetailInfoSwitchEn'
  | 'FitAPDetailInfoEn'
  | 'WimDetailInfo'
  | 'DiagnosisInfoList';

/** What every device has, whatever it is. */
export default function DeviceBasics({ route }: ScreenProps<Names>) {
  const t = I18n.t;
  const page = route.params;
  const { network, fromNimbo, item } = page;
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
            <RadioRows page={page} />
          </>
        ) : null;
      }}
    </DeviceFrame>
  );
}
