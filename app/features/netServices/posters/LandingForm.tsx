import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Iconfont } from '#/components/icon/Iconfont';
import { Button } from '#/components/kit/Button';
import { Press } from '#/components/kit/Press';
import { Reading } from '#/components/screen/Reading';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { radius, size, space, type } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import { Colors } from '#/core/constants/Colors';
import { back, type Routes } from '#/core/navigation';
import { type EventRecord, eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { saveMaterial } from '#/model/settings/posterMaterials';
import { passwordOf } from '#/model/settings/ssidSigns';
import { contentSaver } from './contentSaver';
import { type LandingKind, LandingPicture } from './LandingPicture';
import type { PosterPicture } from './Poster';
import { pickPicture } from './pickPicture';
import { postersKey } from './posters';
import { Steps } from './Steps';
import { useMaterial } from './useMaterial';

const words = (name: string) => I18n.t(`scanConnectWifi.${name}`);

const pages = {
  conSuccess: {
    step: 1,
    title: 'customizeConnectSuccessPage',
    sign: { name: 'yizhichi', color: Colors.success5 },
    heading: 'wifiConnected',
    text: 'successPageTip',
    pickEvent: eventRecords.evClickConnectSuccesImg,
    nextEvent: eventRecords.evClickSucceeConNext,
    backEvent: eventRecords.evClickSucceeConPre,
  },
  conFail: {
    step: 2,
    title: 'customizeConnectFailPage',
    sign: { name: 'zhuyi', color: Colors.danger5 },
    heading: 'netConnectFail',
    text: 'failPageTip',
    pickEvent: eventRecords.evClickConnectFailImg,
    nextEvent: eventRecords.evClickFailConNext,
    backEvent: eventRecords.evClickFailConPre,
  },
} as const;

type Props = {
  kind: LandingKind;
  params: Routes['WifiConnectSuccess'];
  /**
   * Called once the picture is saved. `wasSavedBefore`: the cloud had a version of this page already, so this was a
   * change.
   */
  onNext: (picture: PosterPicture | undefined, wasSavedBefore: boolean) => void;
};

/**
 * Reads the picture of one of the two pages that a guest sees after scanning a poster, and opens the form in which the
 * user changes it.
 */
export function LandingForm({ kind, params, onNext }: Props) {
  const { step, title } = pages[kind];
  useHeader({ title: words(title) });
  const query = useMaterial(params, kind, params.isEdit);
  if (query.data) return <PictureForm {...{ kind, params, onNext }} stored={query.data.picture} />;
  return (
    <Screen top={<Steps step={step} />}>
      <Reading query={query} failure={words('getQrCodeConfFail')}>
        {() => null}
      </Reading>
    </Screen>
  );
}

/**
 * Shows one of the two pages that guests see after scanning a poster: "conSuccess" once their phone is on the Wi-Fi,
 * "conFail" if it couldn't join, with the Wi-Fi's name and password to enter by hand. The user chooses or removes the
 * page's picture; "Next" saves it and calls `onNext`, also with whether the cloud had this page before.
 */
function PictureForm({ kind, params, onNext, stored }: Props & { stored?: PosterPicture }) {
  const { step, sign, heading, text, pickEvent, nextEvent, backEvent } = pages[kind];
  const { network, fromNimbo, selectWifi, isEdit } = params;
  const target = { network, fromNimbo };
  const track = (event: EventRecord<never>) => trackEvent(event, undefined, target);
  const [picture, setPicture] = useState(stored);
  // A new page is saved whole, a page that the cloud has already only if its picture has changed.
  const savedContent = isEdit ? { picture: stored?.path ?? null } : undefined;
  const [saveContent] = useState(() => contentSaver(savedContent));

  const pick = async () => {
    const newPicture = await pickPicture(pickEvent, words('uploadLandingPicture'), target);
    if (newPicture) setPicture(newPicture);
  };
  const saving = useWrite(
    () =>
      saveContent({ picture: picture?.path ?? null }, (changes) => saveMaterial(network, selectWifi, kind, changes)),
    postersKey(network),
    (wasSavedBefore) => onNext(picture, wasSavedBefore),
  );
  const cornerButton = picture ? (
    <Press
      key="remove"
      aria-label={words('removePicture')}
      onPress={() => setPicture(undefined)}
      style={[styles.corner, styles.top]}
    >
      <Iconfont name="guanbi" size={20} color={Colors.bg3} />
    </Press>
  ) : (
    <Press
      key="choose"
      aria-label={words('choosePicture')}
      onPress={() => void pick()}
      style={[styles.corner, styles.bottom]}
    >
      <Iconfont name="bianji" size={22} color={Colors.bg3} />
    </Press>
  );
  return (
    <Screen
      style={styles.page}
      isLocked={saving.isBusy}
      top={<Steps step={step} />}
      foot={[
        <Button
          key="back"
          onPress={() => {
            track(backEvent);
            back();
          }}
        >
          {words('preStep')}
        </Button>,
        <Button
          key="next"
          type="primary"
          loading={saving.isBusy}
          onPress={() => {
            track(nextEvent);
            saving.run();
          }}
        >
          {I18n.t('common.next')}
        </Button>,
      ]}
    >
      <Text style={styles.tip}>{words(text)}</Text>
      <View style={styles.heading}>
        <Iconfont {...sign} size={30} />
        <Text style={type.name}>{words(heading)}</Text>
      </View>
      <LandingPicture kind={kind} picture={picture}>
        {cornerButton}
      </LandingPicture>
      {kind === 'conFail' ? (
        <>
          <Text style={styles.tip}>{words('handConnectHint')}</Text>
          <Rows style={styles.access}>
            <Row title={words('wifiName')} value={selectWifi.ssidName} />
            {passwordOf(selectWifi) ? <Row title={words('wifiPsd')} value={passwordOf(selectWifi)} /> : null}
          </Rows>
        </>
      ) : null}
    </Screen>
  );
}

const styles = StyleSheet.create({
  page: { paddingHorizontal: 0 },
  tip: { ...type.text, color: Colors.text2, textAlign: 'center', paddingHorizontal: space.l },
  corner: {
    position: 'absolute',
    right: space.s,
    width: size.touch,
    height: size.touch,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.full,
    backgroundColor: Colors.primary5,
  },
  top: { top: space.s, backgroundColor: `${Colors.text0}99` },
  bottom: { bottom: space.s },
  heading: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: space.s },
  access: { alignSelf: 'center', width: 300 },
});
