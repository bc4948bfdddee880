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
import { reasonOf } from '#/core/reasonOf';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import { useCountdown } from '#/core/useCountdown';
import { HomeLoadingRing } from '../HomeLoadingRing';
import { RouterWifiGone } from '../RouterWifiGone';
import { renewRouterSession } from '../renewRouterSession';
import { useRouterWifi } from '../useRouterWifi';
import { findPairable, letJoin, type PairableRouter, readJoinedSns, USUAL_PAIRING_SECONDS } from './pairing';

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

/** What has become of the routers that the user has called his own. */
type Outcome = {
  joinedRouters: PairableRouter[];
  missingRouters: PairableRouter[];
  /** Why nobody knows whether the missing ones have joined. */
  fault?: string;
  /** There was no new router nearby. Those that have joined did so before. */
  hasFoundNone?: boolean;
};

const titleOf = ({ joinedRouters, fault, hasFoundNone }: Outcome): string => {
  if (hasFoundNone) return 'mesh.searchUnFound';
  if (fault) return 'createNet.oneKeyMeshUnknown';
  return joinedRouters.length ? 'createNet.oneKeyMeshPart' : 'createNet.oneKeyMeshFail';
};

/** Lists which routers have joined, and which haven't. */
function RouterRows({ joinedRouters, missingRouters, fault }: Outcome) {
  const t = I18n.t;
  const rowOf = ({ sn, mac, hostName, deviceType }: PairableRouter, value?: string) => (
    <Row key={sn} title={hostName || deviceType || sn} note={mac ? macText(mac) : undefined} value={value} />
  );
  if (!joinedRouters.length && !missingRouters.length) return null;
  return (
    <Rows>
      {joinedRouters.map((router) => rowOf(router, t('createNet.oneKeyMeshJoined')))}
      {missingRouters.map((router) => rowOf(router, fault ? undefined : t('createNet.oneKeyMeshMissing')))}
    </Rows>
  );
}

/**
 * Pairs a new router with other new ones nearby, whose pairing keys the user has pressed. First explains that, and asks
 * whether those that were found are his; then shows which have joined.
 */
export default function OneKeyMesh({ route }: ScreenProps<'OneKeyMesh'>) {
  const t = I18n.t;
  const { ssidName, networkData } = route.params;
  const [outcome, setOutcome] = useState<Outcome>();
  const wifi = useRouterWifi(ssidName);
  useHeader({ title: t('createNet.oneKeyMesh') });

  const openRouter = async () => ({ host: Urls.kestro, sid: await renewRouterSession(networkData) });
  const report = (success: boolean, count: number) => trackEvent(eventRecords.evClickNwMeshResult, { success, count });

  /** Lets the routers join that are still missing. */
  const pairing = useWrite(
    async ({ joinedRouters, missingRouters }: Outcome): Promise<Outcome> => {
      // The phone may also leave the Wi-Fi while the user is asked.
      if (!(await wifi.isOn())) return { joinedRouters, missingRouters };
      const access = await openRouter();
      try {
        const newRouters = await letJoin(access, missingRouters);
        const stillMissing = missingRouters.filter((router) => !newRouters.includes(router));
        report(!stillMissing.length, missingRouters.length);
        return { joinedRouters: [...joinedRouters, ...newRouters], missingRouters: stillMissing };
      } catch (error) {
        report(false, missingRouters.length);
        return { joinedRouters, missingRouters, fault: reasonOf(error) || t('common.unknownError') };
      }
    },
    [],
    setOutcome,
    { name: `one-key mesh ${ssidName}` },
  );
  /** Finds the new routers nearby, and asks the user whether they are his: a neighbour's may be among them. */
  const search = useWrite(
    async () => {
      if (!(await wifi.isOn())) return undefined;
      const access = await openRouter();
      const { success: isRead, msg, routers } = await findPairable(access);
      if (!isRead) throw new Error(msg);
      return { foundRouters: routers, earlierSns: routers.length ? [] : await readJoinedSns(access) };
    },
    [],
    (result) => {
      if (!result) return;
      const { foundRouters, earlierSns } = result;
      if (!foundRouters.length) {
        report(false, 0);
        const joinedRouters = earlierSns.map((sn) => ({ sn, mac: '' }));
        setOutcome({ joinedRouters, missingRouters: [], hasFoundNone: true });
        return;
      }
      const question = [...foundRouters.map(labelOf), '', t('createNet.oneKeyMeshOthers')].join('\n');
      askToConfirm(question, () => pairing.run({ joinedRouters: [], missingRouters: foundRouters }), {
        title: t('createNet.oneKeyMeshOwn', { count: foundRouters.length }),
        act: t('Common.Yes'),
      });
    },
  );
  /** Goes on with the routers that the user has called his own, if some are still missing. */
  const goOn = () => {
    wifi.dismiss();
    if (outcome?.missingRouters.length) pairing.run(outcome);
    else search.run();
  };
  const start = () => {
    trackEvent(eventRecords.evClickNwMeshBtn);
    goOn();
  };
  const isPaired = !!outcome && !outcome.hasFoundNone && !outcome.missingRouters.length;
  const gotoHomeTab = () => {
    if (isPaired) trackEvent(eventRecords.evClickNwMeshSu);
    goBackToPage(undefined, 'HomeTabs');
  };
  const pairAgain = () => {
    trackEvent(eventRecords.evClickNwMeshRstry);
    start();
  };

  if (pairing.isBusy) return <Waiting />;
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
        <RouterRows {...outcome} />
      </Screen>
    );
  }
  if (outcome) {
    return (
      <Screen
        foot={[
          <Button key="leave" onPress={gotoHomeTab}>
            {t('common.complete')}
          </Button>,
          <Button key="again" type="primary" loading={search.isBusy} onPress={pairAgain}>
            {t('common.retry')}
          </Button>,
        ]}
      >
        <ResultHeader tone="warning" title={t(titleOf(outcome))} text={outcome.fault} />
        <RouterRows {...outcome} />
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
        <Button type="primary" loading={search.isBusy} onPress={start}>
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
