import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { getCommonType } from '#/model/catalog/deviceKinds';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { DeviceHead } from '../../common/DeviceHead';
import type { DevicePage } from '../../common/devicePage';
import { RadioRows } from '../../common/RadioRows';

type Props = { page: DevicePage; device: DeviceRecord; isRestarting: boolean };

/** What the device is and whether it is there; of an access point also its clients and radios. */
export function DeviceSummary({ page, device, isRestarting }: Props) {
  const { network, item } = page;
  const isWireless = getCommonType(item.productType) === 'AP' && device.onlineStatus === 'ON' && !isRestarting;
  return (
    <>
      <DeviceHead device={device} fromNimbo isRestarting={isRestarting} />
      {isWireless ? (
        <>
          <Rows>
            <Row
              title={I18n.t('netInfo.userList')}
              value={item.staNums}
              onPress={() => navigate('NetStaInfo', { network, fromNimbo: true, info: item })}
            />
          </Rows>
          <RadioRows page={page} />
        </>
      ) : null}
    </>
  );
}
