import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Progress } from '#/components/kit/Progress';
import { askToConfirm } from '#/components/overlay/askToConfirm';
import { Picture } from '#/components/picture/Picture';
import { Card } from '#/components/screen/Card';
import { ResultHeader } from '#/components/screen/ResultHeader';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { space, type } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import { Urls } from '#/core/constants/Urls';
import { goBackToPage } from '#/core/helpers/goBack';
import { macText } from '#/core/helpers/mac';
import type { ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import { useCountdown } from '#/core/useCountdown';
import { HomeLoadingRing } from '../HomeLoadingRing';
import { RouterWifiGone } from '../RouterWifiGone';
import { renewRouterSession } from '../renewRouterSession';
import { useRouterWifi } from '../useRouterWifi';
import { findPairable, type PairableRouter, pair, USUAL_PAIRING_SECONDS } from './pairing';

const labelOf = ({ hostName, deviceType, mac }: PairableRouter) => labelled(hostName || deviceType || '', macText(mac));

/**
 * Shown while routers are paired. The progress is unknown: the bar shows the usual time and stops shortly before its
 * end.
 */
function Waiting() {
  const t = I18n.t;
  const { secondsLeft, start } = useCountdown(USUAL_PAIRING_SECONDS);
  // biome-ignore lint/correctness/useExhaustiveDependencies: once, from the beginning
  useEffect(start, []);
  return (
    <Screen>
      <Card>
        <HomeLoadingRing loading text={t('createNet.meshing')} subTips={t('createNet.meshingTips')} />
        <Progress percent={Math.min(95, (100 * (USUAL_PAIRING_SECONDS - secondsLeft)) / USUAL_PAIRING_SECONDS)} />
      </Card>
    </Screen>
  );
}

/**
 * Pairs a new router with other new ones nearby, whose pairing keys the user has pressed. First explains that, and asks
 * whether those that were found are his; then shows whether it has worked.
 */
export default function OneKeyMesh({ route }: ScreenProps<'OneKeyMesh'>) {
  const t = I18n.t;
  const { ssidName, networkData } = route.params;
  const [isPaired, setPaired] = useState<boolean>();
  const [joiningRouters, setJoiningRouters] = useState<PairableRouter[]>();
  const wifi = useRouterWifi(ssidName);
  useHeader({ title: t('createNet.oneKeyMesh') });

  /**
   * Lets the routers join that the user has called his own. Without any, finds the new ones nearby and asks him first: a
   * neighbour's may be among them.
   */
  const pairing = useWrite(
    async (ownRouters?: PairableRouter[]) => {
      setJoiningRouters(ownRouters);
      // The phone may also leave the Wi-Fi while the user is asked.
      if (!(await wifi.isOn())) return {};
      const access = { host: Urls.kestro, sid: await renewRouterSession(networkData) };
      const { success: isRead, routers } = ownRouters
        ? { success: true, routers: ownRouters }
        : await findPairable(access);
      if (!ownRouters && isRead && routers.length) return { foundRouters: routers };
      // If none are left, an earlier try may have paired them.
      const success =
        isRead &&
        (await pair(access, routers).then(
          () => true,
          () => false,
        ));
      trackEvent(eventRecords.evClickNwMeshResult, { success, count: routers.length });
      return { isPaired: success };
    },
    [],
    ({ foundRouters, isPaired: hasJoined }) => {
      if (!foundRouters) {
        setPaired(hasJoined);
        return;
      }
      const question = [...foundRouters.map(labelOf), '', t('createNet.oneKeyMeshOthers')].join('\n');
      askToConfirm(question, () => pairing.run(foundRouters), {
        title: t('createNet.oneKeyMeshOwn', { count: foundRouters.length }),
        act: t('Common.Yes'),
      });
    },
  );
  const start = () => {
    trackEvent(eventRecords.evClickNwMeshBtn);
    pairing.run();
  };
  const goOn = () => {
    wifi.dismiss();
    pairing.run(joiningRouters);
  };
  const gotoHomeTab = () => {
    if (isPaired) trackEvent(eventRecords.evClickNwMeshSu);
    goBackToPage(undefined, 'HomeTabs');
  };
  const pairAgain = () => {
    trackEvent(eventRecords.evClickNwMeshRstry);
    start();
  };

  if (pairing.isBusy && joiningRouters) return <Waiting />;
  if (wifi.isGone) return <RouterWifiGone ssidName={ssidName} current={wifi.current} onJoined={goOn} />;
  if (isPaired) {
    return (
      <Screen
        foot={
          <Button type="primary" onPress={gotoHomeTab}>
            {t('common.complete')}
          </Button>
        }
      >
        <ResultHeader
          tone="success"
          title={t('createNet.oneKeyMeshSuccess')}
          text={t('createNet.oneKeyMeshSuccessTips')}
        />
      </Screen>
    );
  }
  if (isPaired === false) {
    return (
      <Screen
        foot={[
          <Button key="leave" onPress={gotoHomeTab}>
            {t('common.complete')}
          </Button>,
          <Button key="again" type="primary" loading={pairing.isBusy} onPress={pairAgain}>
            {t('common.retry')}
          </Button>,
        ]}
      >
        <ResultHeader tone="warning" title={t('createNet.oneKeyMeshFail')} />
        <Rows>
          {[1, 2, 3].map((tip) => (
            <Row key={tip} icon="information" title={t(`createNet.oneKeyMeshFailTips${tip}`)} />
          ))}
        </Rows>
      </Screen>
    );
  }
  return (
    <Screen
      foot={
        <Button type="primary" loading={pairing.isBusy} onPress={start}>
          {t('createNet.oneKeyMeshBtn')}
        </Button>
      }
    >
      <Card style={styles.card}>
        <Picture
          source={{ kind: 'chain', nodes: [{ icon: 'router-wireless' }, { icon: 'router-wireless' }], links: 'radio' }}
          style={styles.picture}
        />
        <View style={styles.words}>
          <Text role="heading" style={[type.title, styles.centred]}>
            {t('createNet.oneKeyMeshIntro')}
          </Text>
          <Text style={[type.text, styles.centred]}>{t('createNet.oneKeyMeshIntroTips')}</Text>
        </View>
      </Card>
    </Screen>
  );
}

const styles = StyleSheet.create({
  card: { alignItems: 'center' },
  picture: { width: 240 },
  words: { gap: space.s },
  centred: { textAlign: 'center' },
});
