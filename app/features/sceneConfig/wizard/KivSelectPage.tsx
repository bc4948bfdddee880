import { useState } from 'react';
import { DeviceRow } from '#/components/device/DeviceRow';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { lookOnlyNote } from '#/components/network/lookOnlyNote';
import { Empty } from '#/components/screen/Empty';
import { MultiSelectList } from '#/components/screen/MultiSelectList';
import { Reading } from '#/components/screen/Reading';
import { Screen } from '#/components/screen/Screen';
import { useWayBack } from '#/components/screen/useWayBack';
import { CompareTwoObj } from '#/core/helpers/data';
import { back, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { IPTV_AP_MODEL } from '#/model/catalog/models';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { getDevicesList } from '#/model/devices/getDevicesList';

const words = (key: string) => I18n.t(`kivSelectPage.${key}`);

/** Leaves out outdoor access points, but not the wall panel for television, which has the same type. */
const isIndoors = ({ commonType, productType, productClass }: DeviceRecord) =>
  commonType === 'AP' && (productType !== 'HUX' || productClass.includes(IPTV_AP_MODEL));

/**
 * Lets the user choose the access points that televisions are plugged into. "Confirm" hands their serial numbers to the
 * page that has opened this one. Users who may only look see what is chosen.
 */
export default function KivSelectPage({ route }: ScreenProps<'KivSelectPage'>) {
  const { network, fromNimbo = true, isReadOnly, refresh } = route.params;
  const [chosenSerials, setChosenSerials] = useState(route.params.kivSelected ?? []);
  const query = useRead(['indoor access points', network.lnid, `${fromNimbo}`], async () => {
    const { success, msg, deviceList } = await getDevicesList(network, fromNimbo, { page: 1, perPage: 1000 });
    return { success, msg, points: deviceList.filter(isIndoors) };
  });
  const isChanged = !CompareTwoObj([...chosenSerials].sort(), [...(route.params.kivSelected ?? [])].sort());
  useHeader({ title: words('title'), onBack: useWayBack(route, isChanged) });

  const submit = () => {
    refresh({ kivSelected: chosenSerials });
    back({ key: route.key });
  };
  return (
    <Screen
      isReadOnly={isReadOnly}
      foot={
        isReadOnly ? (
          lookOnlyNote(network, fromNimbo)
        ) : (
          <Button type="primary" disabled={!query.data} onPress={submit}>
            {I18n.t('common.confirm')}
          </Button>
        )
      }
    >
      <Reading query={query} isEmpty={({ points }) => !points.length} empty={<Empty title={words('none')} />}>
        {({ points }) => (
          <MultiSelectList
            items={points}
            idOf={({ serialNumber }) => serialNumber}
            marked={chosenSerials}
            onChange={(serials) => setChosenSerials(serials.map(String))}
          >
            {(point, mark) => <DeviceRow device={point} notes={[point.productClass, point.serialNumber]} {...mark} />}
          </MultiSelectList>
        )}
      </Reading>
    </Screen>
  );
}
