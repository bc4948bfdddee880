/*
 * Lays out a programme's cloud material: a card with picture, text and advantages, then a card for
 * each film and, if there are examples, a titled list of them. The text and films come from
 * `material`, but the advantages come from `introduction.hotList`, so both must have been read
 * before this is drawn. Films and examples lead to the same `SmartSceneVideo` screen with a title
 * and a `source`; here only the press on a film is reported to telemetry.
 */
import { Image, StyleSheet, Text, View } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { Card } from '#/components/screen/Card';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { radius, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { navigate } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { ProgramIntroduction } from '#/services/cloud/smartScene';
import { Features } from './Features';
import type { Film, PlanMaterial } from './planMaterial';

type Props = {
  network: NetworkRecord;
  program: { name: string };
  introduction: ProgramIntroduction;
  material: PlanMaterial;
};

/**
 * Introduces a programme with material from the cloud: a text, its advantages, films, and examples of networks that use
 * it. A press opens a film or an example.
 */
export function PlanView({ network, program: { name: scheme }, introduction, material }: Props) {
  const t = I18n.t;
  // `caseList` can be null or missing, so it is checked before use. `videoList` is an array by its
  // type, and an empty one simply draws no cards.
  const { desc, picUrl, caseList, videoList } = material;
  const watch = ({ title, videoUrl }: Film) => {
    trackEvent(eventRecords.evClickVedioGuide, { name: scheme, configStep: t('common.noConfig') });
    const source = { uri: videoUrl };
    // The target screen takes its header from `videoTitle` and its page from `source`.
    navigate('SmartSceneVideo', { network, lookType: '视频指南', scheme, videoTitle: title, source });
  };
  return (
    <>
      <Card>
        {picUrl ? <Image source={{ uri: picUrl }} style={styles.picture} /> : null}
        {desc ? <Text style={type.text}>{desc}</Text> : null}
        <Features features={introduction.hotList} />
      </Card>
      {videoList.map((film) => (
        <Card key={film.videoUrl} onPress={() => watch(film)}>
          <View>
            <Image source={{ uri: film.picUrl }} style={styles.picture} />
            <View style={styles.play}>
              <Iconfont name="bofangsanjiao" size={32} color={Colors.white} />
            </View>
          </View>
          <Text style={type.name}>{film.title}</Text>
        </Card>
      ))}
      {caseList?.length ? (
        <Rows title={t('NetSceneSmart.cases')}>
          {caseList.map(({ desc: videoTitle, url }) => (
            <Row
              key={url}
              title={videoTitle}
              onPress={() =>
                navigate('SmartSceneVideo', { network, lookType: '案例', scheme, videoTitle, source: { uri: url } })
              }
            />
          ))}
        </Rows>
      ) : null}
    </>
  );
}

/**
 * The play button has its corner at the picture's middle and is pulled back by half its size, 48 /
 * 2 = 24, so `margin` and `borderRadius` must follow a change of size. The suffix 99 makes the
 * colour 60% opaque (0x99 / 255), which needs `Colors.text0` to be a six-digit hex colour.
 */
const styles = StyleSheet.create({
  picture: { width: '100%', aspectRatio: 2.5, borderRadius: radius.tile, backgroundColor: Colors.line2 },
  play: {
    position: 'absolute',
    top: '50%',
    left: '50%',
    width: 48,
    height: 48,
    margin: -24,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 24,
    backgroundColor: `${Colors.text0}99`,
  },
});
