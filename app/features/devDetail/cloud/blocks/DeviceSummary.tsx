import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { getCommonType } from '#/model/catalog/deviceKinds';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { getStaInfoByDeviceSn } from '#/services/cloud/clients';
import { DeviceHead } from '../../common/DeviceHead';
import type { DevicePage } from '../../common/devicePage';
import { RadioRows } from '../../common/RadioRows';
import { deviceKey } from '../../common/useDevice';
import { askAbout } from './deviceFigures';

type Props = { page: DevicePage; device: DeviceRecord; isRestarting: boolean };

function Clients({ page }: { page: DevicePage }) {
  const { network, item } = page;
  const { data } = useRead([...deviceKey(page), 'clientCount'], () =>
    askAbout(page, (sn) => getStaInfoByDeviceSn([sn])),
  );
  return (
    <Rows>
      <Row
        title={I18n.t('netInfo.userList')}
        value={data?.dataList?.[0]?.total ?? item.staNums}
        onPress={() => navigate('NetStaInfo', { network, fromNimbo: true, info: item })}
      />
    </Rows>
  );
}

/** What the device is and whether it is there; of an access point also its clients and radios. */
export function DeviceSummary({ page, device, isRestarting }: Props) {
  const { item } = page;
  const isWireless = getCommonType(item.productType) === 'AP' && device.onlineStatus === 'ON' && !isRestarting;
  return (
    <>
      <DeviceHead device={device} fromNimbo isRestarting={isRestarting} />
      {isWireless ? (
        <>
          <Clients page={page} />
          <RadioRows page={page} />
        </>
      ) : null}
    </>
  );
}
