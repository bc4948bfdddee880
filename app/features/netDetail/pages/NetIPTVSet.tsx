import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { DeviceRow } from '#/components/device/DeviceRow';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { tell } from '#/components/overlay/tell';
import { getImage } from '#/components/picture/getImage';
import { Picture } from '#/components/picture/Picture';
import { Card } from '#/components/screen/Card';
import { Empty } from '#/components/screen/Empty';
import { MultiSelectList } from '#/components/screen/MultiSelectList';
import { Phrase } from '#/components/screen/Phrase';
import { ReadingScreen } from '#/components/screen/ReadingScreen';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { SwitchRow } from '#/components/screen/SwitchRow';
import { useWayBack } from '#/components/screen/useWayBack';
import { space, type } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import { Colors } from '#/core/constants/Colors';
import { macText } from '#/core/helpers/mac';
import { toast } from '#/core/helpers/toast';
import { back, type ScreenProps } from '#/core/navigation';
import { reasonOf } from '#/core/reasonOf';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import { useRead } from '#/core/useRead';
import { iptvKey } from '#/model/readKeys';
import type { ApEntry } from '#/services/device/deviceLists';
import { type IptvState, readIptv, saveIptv } from './iptv';

type Props = ScreenProps<'NetIPTVSet'>;

const headOf = ({ params }: Props['route']) => ({
  title: I18n.t('netInfo.iptvConfiguration'),
  subtitle: params.network.networkName,
});

/** The line for television, and the access points that carry it. */
export default function NetIPTVSet({ route }: Props) {
  const { network } = route.params;
  useHeader(headOf(route));
  const query = useRead(iptvKey(network, route.key), () => readIptv(network));
  return <ReadingScreen query={query}>{(found) => <IptvForm route={route} found={found} />}</ReadingScreen>;
}

const Headed = ({ name, text }: { name: string; text: string }) => (
  <Phrase text="common.labelled" params={{ label: name, value: text }} marks={{ label: styles.head }} />
);

const Explanation = () => {
  const t = I18n.t;
  return (
    <>
      <Text style={styles.text}>
        <Headed name={t('netInfo.applyScene')} text={t('netInfo.applySceneTip')} />
      </Text>
      <Text style={styles.text}>
        <Headed name={t('netInfo.usedWay')} text={t('netInfo.usedWayTip1', { port: 'LAN0' })} />
      </Text>
      <View style={styles.picture}>
        <Picture source={getImage('SceneConfig20_QsModalBox2_ovra_iptv')} />
      </View>
      <Text style={styles.text}>
        <Headed name={t('netInfo.notes')} text={t('netInfo.iptvConnErrTip')} />
      </Text>
    </>
  );
};

function IptvForm({ route, ...read }: { route: Props['route']; found: IptvState }) {
  const t = I18n.t;
  const { network, fromNimbo = false, checkOpen } = route.params;
  const [found] = useState(read.found);
  const [isOpen, setOpen] = useState(found.isOpen);
  const [carriers, setCarriers] = useState(found.carriers);
  const [isExplained, setExplained] = useState(true);
  const about = { network, fromNimbo };
  const isGone = (sn: string) => found.gone.includes(sn);
  const choices: ApEntry[] = [...found.accessPoints, ...found.gone.map((serialNumber) => ({ serialNumber }))];

  const save = useWrite(
    async () => {
      let isOn: boolean;
      try {
        isOn = await saveIptv(network, found, { isOpen, carriers });
      } catch (error) {
        const errMsg = reasonOf(error);
        trackEvent(eventRecords.evSetIPTV, false, { ...about, errMsg });
        tell('netInfo.iptvConfFail', t('netInfo.reasonMsg', { reasonMsgEn: errMsg }));
        return false;
      }
      trackEvent(eventRecords.evSetIPTV, true, about);
      checkOpen?.(isOn);
      return true;
    },
    [],
    (isSaved) => {
      if (isSaved) toast.showCenterTips(t('netInfo.iptvConfSuccess'));
      back(route);
    },
    { name: `iptv ${network.lnid}` },
  );
  const hasOthers = `${[...carriers].sort()}` !== `${[...found.carriers].sort()}`;
  const isChanged = isOpen !== found.isOpen || (isOpen && hasOthers);
  useHeader({ ...headOf(route), onBack: useWayBack(route, isChanged && !save.isBusy) });
  const onSwitch = (isOn: boolean) => {
    setOpen(isOn);
    if (isOn) setExplained(false);
    trackEvent(eventRecords.evIPTVSwitch, isOn, about);
  };
  const onSave = () => {
    if (isOpen && carriers.every(isGone)) tell('common.notice', t('netInfo.atLeastSelectOneKiv'));
    else save.run();
  };
  return (
    <Screen
      isLocked={save.isBusy}
      foot={
        <Button type="primary" loading={save.isBusy} onPress={onSave}>
          {t('common.save')}
        </Button>
      }
    >
      <Rows>
        <Row
          title={t('netInfo.iptvConfSceneAndUsed')}
          unfolded={isExplained}
          onPress={() => setExplained(!isExplained)}
        />
      </Rows>
      {isExplained ? (
        <Card>
          <Explanation />
        </Card>
      ) : null}
      <Rows note={isOpen ? t('netInfo.confirmUsedWayTip') : undefined}>
        <SwitchRow title={t('netInfo.iptvDedicatedLine')} value={isOpen} onChange={onSwitch} />
      </Rows>
      {isOpen && !found.accessPoints.length ? (
        <Empty icon="access-point" title={t('netInfo.noIptvAp')} text={t('netInfo.noIptvApText')} />
      ) : null}
      {isOpen && choices.length ? (
        <>
          <Text style={styles.text}>{t('netInfo.selectApOfTopBox')}</Text>
          <MultiSelectList
            items={choices}
            idOf={({ serialNumber }) => serialNumber}
            marked={carriers}
            onChange={(marked) => setCarriers(marked.map(String))}
            mayMark={({ status }) => status === 'ON'}
            onRefuse={() => toast.showCenterTips(t('netInfo.offlineApCannotSetIptv'))}
          >
            {(device, mark) => (
              <DeviceRow
                device={device}
                {...(isGone(device.serialNumber)
                  ? { name: device.serialNumber, notes: [t('netInfo.carrierGone')] }
                  : {
                      notes: [device.mac && labelled('MAC', macText(device.mac)), labelled('SN', device.serialNumber)],
                    })}
                {...mark}
              />
            )}
          </MultiSelectList>
        </>
      ) : null}
    </Screen>
  );
}

const styles = StyleSheet.create({
  text: type.text,
  head: { fontWeight: '700' },
  port: { fontWeight: '700', color: Colors.warning5 },
  picture: { alignItems: 'center', paddingVertical: space.s },
});
