import { getCommonType } from '#/model/catalog/deviceKinds';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { isOnlineNow } from '#/model/devices/isOnlineNow';
import { DeviceHead } from '../../common/DeviceHead';
import type { DevicePage } from '../../common/devicePage';
import { PointFigures } from '../../common/PointFigures';
import { RadioRows } from '../../common/RadioRows';

type Props = { page: DevicePage; device: DeviceRecord; isRestarting: boolean; isUpdating?: boolean };

/** Model and state of a device; for an access point also its clients, uplink and radios. */
export function DeviceSummary({ page, device, isRestarting, isUpdating }: Props) {
  const isPoint = getCommonType(page.item.productType) === 'AP' && isOnlineNow(device) && !isRestarting;
  return (
    <>
      <DeviceHead device={device} fromNimbo isRestarting={isRestarting} isUpdating={isUpdating} />
      {isPoint ? (
        <>
          <PointFigures page={page} />
          <RadioRows page={page} />
        </>
      ) : null}
    </>
  );
}
