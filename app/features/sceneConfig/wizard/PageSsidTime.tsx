/*
 * Keeps a working copy of the Wi-Fis in the page's state until the user confirms. A press on a row
 * sets `editedWifi`, which opens the grid with that Wi-Fi's hours; the hours confirmed there go
 * through `changeHours` into the matching entry of `wifis`. Only `save` hands the times to the
 * route's callback, and it does so before it closes the page.
 */
import { useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Empty } from '#/components/screen/Empty';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { useWayBack } from '#/components/screen/useWayBack';
import { CompareTwoObj } from '#/core/helpers/data';
import { back, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import type { SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import { alwaysOn } from '#/model/scene/config/sceneDefaults';
import { hoursOn, isTimed, withHours } from './times/ssidTimes';
import { WeekTimeGridModal } from './times/WeekTimeGridModal';
import type { WeekHours } from './times/weekGrid';

const words = (key: string) => I18n.t(`pageSsidTime.${key}`);

/**
 * Lists the Wi-Fis that are in use. A press on a Wi-Fi lets the user choose the hours of the week in which it is on,
 * which `tmngt` holds. "Confirm" hands them to the page that has opened this one.
 */
export default function PageSsidTime({ route }: ScreenProps<'PageSsidTime'>) {
  const { wirelessList, initialData, checkSsidTimeOpenStatus } = route.params;
  // The filter runs once, when the page opens, so a later change to the route's list has no effect
  // here. A Wi-Fi that lacks either `enable` or `isOpen` is neither listed nor handed back.
  const [wifis, setWifis] = useState(() => wirelessList.filter(({ enable, isOpen }) => enable && isOpen));
  // Keeps the first list, as no setter is taken, so that the header can tell whether leaving would
  // lose changes.
  const [wifisBefore] = useState(wifis);
  const [editedWifi, setEditedWifi] = useState<SceneBusinessItem>();
  useHeader({
    title: initialData?.workName || I18n.t('sceneConfig.ssidTimes'),
    onBack: useWayBack(route, !CompareTwoObj(wifis, wifisBefore)),
  });

  const save = () => {
    // A Wi-Fi without `tmngt` gets the hours of `alwaysOn()`, so each entry handed back has a
    // value.
    const times = wifis.map(({ wireCfg, tmngt = alwaysOn() }) => ({ wlanId: wireCfg.wlanId, tmngt }));
    // One timed Wi-Fi is enough for `true`: with three listed and one timed, the callback gets
    // `true` and three entries.
    checkSsidTimeOpenStatus(wifis.some(isTimed), times);
    back({ key: route.key });
  };
  // Copies the edited Wi-Fi instead of changing it in place. `wifisBefore` shares these objects,
  // so a change in place would alter both lists and go unnoticed by the comparison.
  const changeHours = (hours: WeekHours) =>
    setWifis((currentWifis) =>
      currentWifis.map((wifi) =>
        wifi.keyId === editedWifi?.keyId ? { ...wifi, tmngt: withHours(wifi.tmngt, hours) } : wifi,
      ),
    );
  // Has to stay below the hooks, as React needs the same hooks in each render.
  if (!wifis.length) {
    return (
      <Screen>
        <Empty icon="wifi" title={words('noWifi')} text={words('noWifiText')} />
      </Screen>
    );
  }
  return (
    <Screen
      foot={
        <Button type="primary" onPress={save}>
          {I18n.t('common.confirm')}
        </Button>
      }
    >
      <Rows note={words('help')}>
        {wifis.map((wifi) => (
          <Row
            key={wifi.keyId}
            icon="wifi"
            title={wifi.wireCfg.ssidName || wifi.workName}
            value={words(isTimed(wifi) ? 'partWeek' : 'allTime')}
            onPress={() => setEditedWifi(wifi)}
          />
        ))}
      </Rows>
      <WeekTimeGridModal
        isOpen={!!editedWifi}
        title={editedWifi?.wireCfg.ssidName ?? ''}
        initHours={hoursOn(editedWifi?.tmngt)}
        onClosed={() => setEditedWifi(undefined)}
        onConfirm={changeHours}
      />
    </Screen>
  );
}
