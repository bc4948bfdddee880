/*
 * Reads the television settings from the main device, lets the user edit them in a form and writes
 * them back. The outer screen does the reading and mounts the form once there is a state. The form
 * keeps that first state as its baseline, which decides both whether something has changed and
 * which changes are the user's own when `saveIptv` merges them into the settings of that moment. A
 * save ends with the screen closed, whether it worked or not, so its result is told in a message
 * or toast that doesn't depend on the form.
 */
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
import { Unanswered } from '#/core/changes/ensureSuccess';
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

/**
 * Used twice: by the outer screen, so that the title is there while the settings are read, and by
 * the form, which adds its own way back.
 */
const headOf = ({ params }: Props['route']) => ({
  title: I18n.t('netInfo.iptvConfiguration'),
  subtitle: params.network.networkName,
});

/** The line for television, and the access points that carry it. */
export default function NetIPTVSet({ route }: Props) {
  const { network } = route.params;
  useHeader(headOf(route));
  // The route's key is part of the read's key, so this opening of the screen doesn't share its
  // baseline with another one.
  const query = useRead(iptvKey(network, route.key), () => readIptv(network));
  return <ReadingScreen query={query}>{(state) => <IptvForm route={route} state={state} />}</ReadingScreen>;
}

/** A text after a bold heading. */
const HeadedText = ({ name, text }: { name: string; text: string }) => (
  <Phrase text="common.labelled" params={{ label: name, value: text }} marks={{ label: styles.head }} />
);

/** Explains what the separate line for television is for, and how to connect it. */
const Explanation = () => {
  const t = I18n.t;
  return (
    <>
      <Text style={styles.text}>
        <HeadedText name={t('netInfo.applyScene')} text={t('netInfo.applySceneTip')} />
      </Text>
      <Text style={styles.text}>
        <HeadedText name={t('netInfo.usedWay')} text={t('netInfo.usedWayTip1', { port: 'LAN0' })} />
      </Text>
      <View style={styles.picture}>
        <Picture source={getImage('SceneConfig20_QsModalBox2_ovra_iptv')} />
      </View>
      <Text style={styles.text}>
        <HeadedText name={t('netInfo.notes')} text={t('netInfo.iptvConnErrTip')} />
      </Text>
    </>
  );
};

/**
 * Lets the user turn the separate line for television on or off, and choose the access points that carry it to the
 * set-top boxes. `state`: the settings when the screen opened. Later reads don't change the form.
 */
function IptvForm({ route, state }: { route: Props['route']; state: IptvState }) {
  const t = I18n.t;
  const { network, fromNimbo = false, checkOpen: reportIsOn } = route.params;
  // Must stay the state that the user started from, since `saveIptv` takes the difference to it as
  // the user's changes. Example: it holds A and B, the user marks A and C, and the main device
  // meanwhile has A, B and D. The result is A, D and C: B was removed by the user, D was added by
  // someone else and stays.
  const [before] = useState(state);
  const [isOpen, setOpen] = useState(before.isOpen);
  const [carriers, setCarriers] = useState(before.carriers);
  const [isExplained, setExplained] = useState(true);
  const target = { network, fromNimbo };
  const isMissing = (sn: string) => before.missingCarriers.includes(sn);
  // Only the serial number is known of these. They get rows so that no chosen carrier is hidden
  // from the user. As they are by definition not in the main device's list, no serial number
  // appears twice in `accessPoints`. Without a status they also fail the `mayMark` test below.
  const missingDevices: ApEntry[] = before.missingCarriers.map((serialNumber) => ({ serialNumber }));
  const accessPoints = [...before.accessPoints, ...missingDevices];

  /** Saves the settings of the line for television. If that fails, says why. Closes the screen in either case. */
  const save = useWrite(
    async () => {
      let isOn: boolean;
      try {
        // What comes back is the merged setting, not simply the switch. If the user changed only
        // the carriers while the line was turned off elsewhere, `isOpen` equals the baseline, the
        // device's value wins and this is false.
        isOn = await saveIptv(network, before, { isOpen, carriers });
      } catch (error) {
        const errMsg = reasonOf(error);
        trackEvent(eventRecords.evSetIPTV, false, { ...target, errMsg });
        // No answer doesn't prove that the settings were refused, so the title is then a neutral
        // one instead of a failure.
        const title = error instanceof Unanswered ? 'common.notice' : 'netInfo.iptvConfFail';
        tell(title, t('netInfo.reasonMsg', { reasonMsgEn: errMsg }));
        // Returned rather than thrown, so that the callback below still runs and closes the
        // screen, only without the toast for success.
        return false;
      }
      trackEvent(eventRecords.evSetIPTV, true, target);
      reportIsOn?.(isOn);
      return true;
    },
    iptvKey(network),
    (isSaved) => {
      if (isSaved) toast.showCenterTips(t('netInfo.iptvConfSuccess'));
      back(route);
    },
    { name: `iptv ${network.lnid}` },
  );
  // Compares sorted copies, as the order of marking doesn't matter: B, A and A, B both become
  // "A,B". Sorting in place would change the form's state and the baseline.
  const hasOtherCarriers = `${[...carriers].sort()}` !== `${[...before.carriers].sort()}`;
  // Other carriers count only while the line is on, because `settingsWith` keeps the device's own
  // list when it is off. Marking another one and then switching a line off that was off before
  // leaves nothing to save.
  const isChanged = isOpen !== before.isOpen || (isOpen && hasOtherCarriers);
  useHeader({ ...headOf(route), onBack: useWayBack(route, isChanged && !save.isBusy) });
  // Turning the line on folds the explanation away, which makes room for the list of access
  // points. Turning it off leaves `carriers` alone, so the marks are back if the user changes
  // their mind.
  const turn = (isOn: boolean) => {
    setOpen(isOn);
    if (isOn) setExplained(false);
    trackEvent(eventRecords.evIPTVSwitch, isOn, target);
  };
  // With the line on, at least one carrier must still be listed by the main device. `every` is
  // true for an empty list, so this one test refuses both no marks at all and marks only on
  // devices that are gone. `settingsWith` checks again after merging, but only for an empty list.
  // With the line off, nothing has to be marked.
  const confirm = () => {
    if (isOpen && carriers.every(isMissing)) tell('common.notice', t('netInfo.atLeastSelectOneKiv'));
    else save.run();
  };
  // A device that is gone has its serial number as its name and a note that says so. For the
  // others the MAC is left out where the device list has none.
  const textsOf = ({ serialNumber, mac }: ApEntry) =>
    isMissing(serialNumber)
      ? { name: serialNumber, notes: [t('netInfo.carrierGone')] }
      : { notes: [mac && labelled('MAC', macText(mac)), labelled('SN', serialNumber)] };
  // The empty notice looks at the baseline's access points and the list at those plus the carriers
  // that are gone. If only the latter exist, both are shown.
  return (
    <Screen
      isLocked={save.isBusy}
      foot={
        <Button type="primary" loading={save.isBusy} onPress={confirm}>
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
        <SwitchRow title={t('netInfo.iptvDedicatedLine')} value={isOpen} onChange={turn} />
      </Rows>
      {isOpen && !before.accessPoints.length ? (
        <Empty icon="access-point" title={t('netInfo.noIptvAp')} text={t('netInfo.noIptvApText')} />
      ) : null}
      {isOpen && accessPoints.length ? (
        <>
          <Text style={styles.text}>{t('netInfo.selectApOfTopBox')}</Text>
          <MultiSelectList
            items={accessPoints}
            idOf={({ serialNumber }) => serialNumber}
            marked={carriers}
            onChange={(marked) => setCarriers(marked.map(String))}
            mayMark={({ status }) => status === 'ON'}
            onRefuse={() => toast.showCenterTips(t('netInfo.offlineApCannotSetIptv'))}
          >
            {(device, mark) => <DeviceRow device={device} {...textsOf(device)} {...mark} />}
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
