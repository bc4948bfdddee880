import { useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Empty } from '#/components/screen/Empty';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { back, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { alwaysOn } from '#/model/scene/config/sceneDefaults';
import { hoursOn, isTimed, withHours } from './times/ssidTimes';
import { WeekTimeGridModal } from './times/WeekTimeGridModal';

const words = (key: string) => I18n.t(`pageSsidTime.${key}`);

/** Sets the hours in which each Wi-Fi of the scene is on. */
export default function PageSsidTime({ route }: ScreenProps<'PageSsidTime'>) {
  const { wirelessList, initialData, checkSsidTimeOpenStatus } = route.params;
  const [items, setItems] = useState(() => wirelessList.filter(({ enable, isOpen }) => enable && isOpen));
  const [edited, setEdited] = useState<(typeof items)[number]>();
  useHeader({ title: initialData?.workName || I18n.t('sceneConfig.ssidTimes') });

  const save = () => {
    const list = items.map(({ wireCfg, tmngt = alwaysOn() }) => ({ wlanId: wireCfg.wlanId, tmngt }));
    checkSsidTimeOpenStatus(items.some(isTimed), list);
    back({ key: route.key });
  };
  if (!items.length) {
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
        {items.map((item) => (
          <Row
            key={item.keyId}
            icon="wifi"
            title={item.wireCfg.ssidName || item.workName}
            value={words(isTimed(item) ? 'partWeek' : 'allTime')}
            onPress={() => setEdited(item)}
          />
        ))}
      </Rows>
      <WeekTimeGridModal
        isOpen={!!edited}
        title={edited?.wireCfg.ssidName ?? ''}
        initHours={hoursOn(edited?.tmngt)}
        onClosed={() => setEdited(undefined)}
        onConfirm={(hours) =>
          setItems((currentBusinesses) =>
            currentBusinesses.map((item) =>
              item.keyId === edited?.keyId ? { ...item, tmngt: withHours(item.tmngt, hours) } : item,
            ),
          )
        }
      />
    </Screen>
  );
}
