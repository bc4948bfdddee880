import { useEffect, useState } from 'react';
import { AppState, StyleSheet, Text } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { mayUseWifi } from '#/components/network/mayUseWifi';
import { pickWifi } from '#/components/network/pickWifi';
import { Picture } from '#/components/picture/Picture';
import { Card } from '#/components/screen/Card';
import { LateNotice } from '#/components/screen/LateNotice';
import { Screen } from '#/components/screen/Screen';
import { type } from '#/components/theme';
import { Canceled } from '#/core/changes/Canceled';
import { useWrite } from '#/core/changes/useWrite';
import { addNoAnswerHint } from '#/core/helpers/phoneWords';
import { navigate, type ScreenProps, setParams } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { deviceEchoes, deviceIsNear, kindOfWifi } from '#/features/createNet';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { platformName } from '#/platform/phone';
import { readCurrentSsid } from '#/services/device/phoneWifi';
import { isInCloud } from '../../project/homes/readHomes';
import { routerTroubleOf } from '../../shared/routerTrouble';

const isWifiOfNewRouter = (ssid: string) => kindOfWifi(ssid) !== 'configured';

const hasWifi = ({ mainSsid, ssidList = [] }: NetworkRecord, ssid: string) =>
  [mainSsid, ...ssidList.map(({ ssidName }) => ssidName)].includes(ssid);

/**
 * Returns whether the Wi-Fi belongs to a home that is set up. A home that the cloud doesn't have or reach isn't counted:
 * it may have to be set up again. Nor is one that still has its factory Wi-Fi after an interrupted setup.
 */
const isOfKnownHome = (ssid: string) =>
  !isWifiOfNewRouter(ssid) &&
  networkStore.queryNetwork({ filter: (home) => isInCloud(home) && !routerTroubleOf(home) && hasWifi(home, ssid) })
    .length > 0;

/** Returns the phone's Wi-Fi if its router isn't one of the user's yet. */
const findRouterWifi = async () => {
  const ssid = await readCurrentSsid();
  const isFree = !!ssid && !isOfKnownHome(ssid) && (await deviceEchoes());
  return { ssid: isFree ? ssid : '', isNew: isFree && isWifiOfNewRouter(ssid) };
};

/**
 * Lets the user connect the phone to the Wi-Fi of the router that he wants to set up. If the phone is on it already, he
 * can go on at once.
 */
export default function ConnectWifi({ route }: ScreenProps<'ConnectWifi'>) {
  const t = I18n.t;
  useHeader({ title: t('createNet.preparePageTitle') });
  const { data: routerWifi, refetch } = useRead(['routerWifi'], findRouterWifi);
  useEffect(() => {
    const listener = AppState.addEventListener('change', (state) => {
      if (state === 'active') void refetch();
    });
    return () => listener.remove();
  }, [refetch]);
  const { isChoosing, ...start } = route.params;
  const searchRouter = (SSID: string) => navigate('FindDeviceAndCheckNet', { ...start, SSID });

  const [fault, setFault] = useState<string>();
  /** Lets the user choose a Wi-Fi. Goes on if it belongs to a router, otherwise says what is wrong. */
  const join = useWrite(
    async () => {
      trackEvent(eventRecords.evClickNwConnWifi);
      if (!(await mayUseWifi())) throw new Canceled();
      const ssidBefore = await readCurrentSsid();
      const ssid = await pickWifi();
      // If the Wi-Fi is the same as before, the user may not have chosen any.
      const isUnchanged = !!ssid && ssid === ssidBefore && !isWifiOfNewRouter(ssid);
      // On an iPhone, only this application's own settings can be opened.
      if (isUnchanged && platformName === 'ios') throw new Error(t('components.joinWifiIos'));
      if (ssid && isOfKnownHome(ssid)) throw new Error(t('createNet.alreadyYours', { name: ssid }));
      const success = !!ssid && (await deviceIsNear());
      trackEvent(eventRecords.rspNwConnWifi, { success, currentName: ssid });
      if (!ssid) throw new Error(t('createNet.noWifiYet'));
      if (!success) throw new Error(addNoAnswerHint(t('createNet.notRouterWifi', { name: ssid })));
      // The button below the picture goes on with this router.
      if (isUnchanged) throw new Canceled();
      return ssid;
    },
    ['routerWifi'],
    searchRouter,
    { setFault },
  );
  // biome-ignore lint/correctness/useExhaustiveDependencies: once each time the user comes for it
  useEffect(() => {
    if (!isChoosing) return;
    setParams(route, { isChoosing: false });
    join.run();
  }, [isChoosing]);

  const isOnNewRouter = !!routerWifi?.isNew;
  const chooseButton = (
    <Button key="choose" type={isOnNewRouter ? undefined : 'primary'} loading={join.isBusy} onPress={() => join.run()}>
      {t(isOnNewRouter ? 'createNet.chooseOtherWifi' : 'NetInfoDetail.chooseWifi')}
    </Button>
  );
  return (
    <Screen
      foot={
        isOnNewRouter
          ? [
              chooseButton,
              <Button key="next" type="primary" disabled={join.isBusy} onPress={() => searchRouter(routerWifi.ssid)}>
                {t('common.next')}
              </Button>,
            ]
          : chooseButton
      }
    >
      {fault ? <LateNotice text={fault} /> : null}
      <Card style={styles.card}>
        <Text role="heading" style={[type.title, styles.centred]}>
          {isOnNewRouter ? t('createNet.onRouterWifi', { name: routerWifi.ssid }) : t('createNet.joinRouterWifi')}
        </Text>
        <Picture
          source={{ kind: 'wifi', name: isOnNewRouter ? routerWifi.ssid : '@Tolvar-mXXXX', joined: isOnNewRouter }}
          style={styles.picture}
        />
        {isOnNewRouter ? null : <Text style={[type.text, styles.centred]}>{t('createNet.joinRouterWifiTips')}</Text>}
      </Card>
      {routerWifi?.ssid && !isOnNewRouter ? (
        <Button type="text" disabled={join.isBusy} onPress={() => searchRouter(routerWifi.ssid)}>
          {t('createNet.takeSetUpRouter', { name: routerWifi.ssid })}
        </Button>
      ) : null}
    </Screen>
  );
}

const styles = StyleSheet.create({
  card: { alignItems: 'center' },
  picture: { width: 240 },
  centred: { textAlign: 'center' },
});
