import { useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { usePageWidth } from '#/components/pageWidth';
import { getImage } from '#/components/picture/getImage';
import { Picture } from '#/components/picture/Picture';
import { Screen } from '#/components/screen/Screen';
import { space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { Constant } from '#/core/constants/Constant';
import { navigate } from '#/core/navigation';
import { setCreateNetUuid } from '#/core/telemetry/creationRun';
import { I18n } from '#/core/text/I18n';
import { creationPictures } from '#/features/appPages';

const begin = () => {
  setCreateNetUuid(Date.now());
  navigate(Constant.isIntlVersion() ? 'PrePareNet3' : 'PrePareNet', { isNeedListenPing: false });
};

/** Shows in pictures, which the user swipes through, how a network is created. The button begins a new project. */
export default function CreateNetInfo() {
  const t = I18n.t;
  useHeader({ title: t('createNet.createWifi') });
  const width = usePageWidth() - 2 * space.l;
  const [index, setIndex] = useState(0);
  return (
    <Screen
      foot={
        <Button type="primary" onPress={begin}>
          {t('createNet3.addNewProject')}
        </Button>
      }
    >
      <ScrollView
        horizontal
        pagingEnabled
        showsHorizontalScrollIndicator={false}
        style={styles.strip}
        scrollEventThrottle={16}
        onScroll={({ nativeEvent }) => setIndex(Math.round(nativeEvent.contentOffset.x / width))}
      >
        {creationPictures.map(([name, picture]) => (
          <View key={name} style={[styles.page, { width }]}>
            <Picture source={getImage(t(`imgPath.${picture}`))} style={styles.picture} />
            <Text role="heading" style={[type.title, styles.centred]}>
              {t(`knowledge.demo.${name}Title`)}
            </Text>
            <Text style={[type.text, styles.centred]}>{t(`knowledge.demo.${name}Text`)}</Text>
          </View>
        ))}
      </ScrollView>
      <View aria-hidden style={styles.bars}>
        {creationPictures.map(([name], i) => (
          <View key={name} style={[styles.bar, i === index && styles.current]} />
        ))}
      </View>
    </Screen>
  );
}

const styles = StyleSheet.create({
  strip: { flexGrow: 0 },
  page: { alignItems: 'center', gap: space.m, padding: space.l },
  picture: { width: '100%', height: 200 },
  centred: { textAlign: 'center' },
  bars: { flexDirection: 'row', justifyContent: 'center', gap: space.s },
  bar: { width: 20, height: 4, borderRadius: 2, backgroundColor: Colors.line1 },
  current: { backgroundColor: Colors.primary5 },
});
