import { useEffect, useState } from 'react';
import { Image, StyleSheet, Text, View } from 'react-native';
import { Press } from '#/components/kit/Press';
import { getImage } from '#/components/picture/getImage';
import { Picture } from '#/components/picture/Picture';
import { Card } from '#/components/screen/Card';
import { Empty } from '#/components/screen/Empty';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { radius, space, type } from '#/components/theme';
import { addressOf } from '#/components/web/banner';
import { openWebPage } from '#/components/web/openWebPage';
import { Colors } from '#/core/constants/Colors';
import { Constant } from '#/core/constants/Constant';
import { navigate } from '#/core/navigation';
import { store } from '#/core/store/store';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { gotoLogin } from '#/features/account';
import { getAppVersion } from '#/platform/phone';
import { getNimbo4Url, getS2b2cUrl } from '#/services/cloud/hosts';
import { withFields } from '#/services/cloud/pageSession';
import { type DemoBanner, getValueImg } from '#/services/cloud/publishedContent';
import { SearchEverywhere } from './SearchEverywhere';

export const LoginOffer = () => (
  <Empty
    picture={<Picture source={getImage('applogo')} style={styles.picture} />}
    title={I18n.t('projectV2.notSignedIn')}
    text={I18n.t('projectV2.feelBoktaService')}
    action={I18n.t('projectV2.clickLogin')}
    onAction={() => gotoLogin()}
  />
);

/** Opens the cloud's planning service, for which the international edition has a tab. */
const openDoProject = () => {
  if (Constant.isIntlVersion()) return navigate('Scheme');
  const { account, userFlag, key } = store.getState().app.nimboAuth ?? {};
  navigate('OvraViewCommon', {
    title: I18n.t('projectV2.planForYou'),
    key: 'doProject',
    url: withFields(`${getS2b2cUrl()}/#/bokta/overallValue`, {
      account,
      userFlag,
      accessKey: key,
      appVersion: getAppVersion(),
      fromPage: 'project',
    }),
  });
};

const tryDemo = () => {
  trackEvent(eventRecords.evClickFirstTime);
  navigate('OvraDemo');
};

const openGuide = () => {
  trackEvent(eventRecords.study_guide_get_started);
  navigate('GuideVideo');
};

const openBanner = ({ title = '', url = '' }: Partial<DemoBanner>) => {
  trackEvent(eventRecords.exAppHomeBanner, { title, url });
  openWebPage(title, addressOf(url, getNimbo4Url()));
};

/**
 * Offers a user without projects something to look at: a demo or a guide and, if he is signed in, how to plan a
 * project.
 */
export const LookAround = ({ isLoggedIn }: { isLoggedIn: boolean }) => (
  <Rows>
    {Constant.isIntlVersion() ? (
      <Row
        icon="wangluoxiangmu"
        iconColor={Colors.primary5}
        title={I18n.t('createNet3.firtTime')}
        note={I18n.t('createNet3.tryDemo')}
        onPress={tryDemo}
      />
    ) : (
      <Row
        icon="bofangsanjiao"
        iconColor={Colors.primary5}
        title={I18n.t('projectV2.quickStartGuide')}
        note={I18n.t('projectV2.threeMinuteBokta')}
        onPress={openGuide}
      />
    )}
    {isLoggedIn ? (
      <Row
        icon="zuofangan"
        iconColor={Colors.primary5}
        title={I18n.t('projectV2.doProject')}
        note={I18n.t('projectV2.doProjectText')}
        onPress={openDoProject}
      />
    ) : null}
  </Rows>
);

const useDemoBanner = () => {
  const [banner, setBanner] = useState<Partial<DemoBanner>>();
  useEffect(() => {
    if (!Constant.isIntlVersion()) return;
    let isOpen = true;
    void getValueImg().then(({ success, data }) => {
      if (isOpen && success && data?.img) setBanner(data);
    });
    return () => {
      isOpen = false;
    };
  }, []);
  return banner;
};

/**
 * Invites a user who has no project to create his first one. Below that, he finds a banner from the cloud and things to
 * look at.
 */
export function FirstProject({ onCreate }: { onCreate: () => void }) {
  const banner = useDemoBanner();
  return (
    <>
      <Empty
        picture={<Picture source={getImage('initAd')} style={styles.picture} />}
        title={I18n.t('projectV2.createFirstProj')}
        text={I18n.t('projectV2.netAndBridgeConfDone')}
        action={I18n.t('projectV2.createNewProject')}
        onAction={onCreate}
      />
      {banner?.img ? (
        <Press aria-label={banner.title} disabled={!banner.url} onPress={() => openBanner(banner)}>
          <Image source={{ uri: addressOf(banner.img, getNimbo4Url()) }} style={styles.banner} />
        </Press>
      ) : null}
      <LookAround isLoggedIn />
    </>
  );
}

const Answer = ({ title, text }: { title: string; text: string }) => (
  <View style={styles.answer}>
    <View style={styles.dot} />
    <View style={styles.words}>
      <Text style={type.label}>{I18n.t(title)}</Text>
      <Text style={styles.text}>{I18n.t(text)}</Text>
    </View>
  </View>
);

export const NoShared = ({ isLoggedIn }: { isLoggedIn: boolean }) => (
  <>
    <Empty
      icon="gongxiang_new"
      title={I18n.t(isLoggedIn ? 'projectV2.sharedProjText' : 'projectV2.sharedNeedsLogin')}
    />
    <Card>
      <Answer title="projectV2.howReceiveText" text="projectV2.copyOthersPassword" />
      <View style={styles.dashes} />
      <Answer title="projectV2.howShareText" text="projectV2.enterProjDetai" />
    </Card>
  </>
);

type NoMatchProps = {
  typed: string;
  /** More projects are being read. */
  isReading: boolean;
  /** Some could not be read. */
  isPart: boolean;
  onClear: () => void;
};

export const NoMatch = ({ typed, isReading, isPart, onClear }: NoMatchProps) => (
  <>
    <Empty
      icon="fangdajing"
      title={I18n.t(isReading || isPart ? 'projectV2.noMatchYet' : 'projectV2.noMatch')}
      text={I18n.t(isReading ? 'projectV2.noMatchYetText' : 'projectV2.noMatchText')}
      action={I18n.t('projectV2.clearFilters')}
      onAction={onClear}
    />
    {typed ? <SearchEverywhere typed={typed} /> : null}
  </>
);

const styles = StyleSheet.create({
  picture: { width: 120 },
  banner: { width: '100%', aspectRatio: 2.5, borderRadius: radius.card },
  answer: { flexDirection: 'row', gap: space.m },
  dot: { width: 8, height: 8, marginTop: 6, borderRadius: 4, backgroundColor: Colors.primary5 },
  words: { flex: 1, gap: 2 },
  text: { ...type.text, color: Colors.text2 },
  dashes: { borderTopWidth: 1, borderStyle: 'dashed', borderColor: Colors.line1 },
});
