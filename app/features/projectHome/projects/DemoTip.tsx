import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useSelector } from 'react-redux';
import { Button } from '#/components/kit/Button';
import { ModalSheet } from '#/components/overlay/ModalSheet';
import { getImage } from '#/components/picture/getImage';
import { Picture } from '#/components/picture/Picture';
import { space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { Constant } from '#/core/constants/Constant';
import { kvStorage } from '#/core/storage/kvStorage';
import type { StoreState } from '#/core/store/types';
import { I18n } from '#/core/text/I18n';
import { useTurn } from '../popups/useTurn';

const SEEN_KEY = 'demoTipSeen';

/** Tells a user without projects, once, that he can look at a demo project. */
export function DemoTip({ isWanted }: { isWanted: boolean }) {
  const [isSeen, setSeen] = useState(true);
  useEffect(() => {
    kvStorage.load<boolean>(SEEN_KEY, (_, seen = false) => setSeen(seen));
  }, []);
  // Otherwise the user reads about the activation first.
  const isActivated = useSelector(({ app }: StoreState) => app.nimboAuth?.isActivate !== false);
  const isMyTurn = useTurn(isWanted && !isSeen && isActivated && Constant.isIntlVersion());
  const close = () => {
    setSeen(true);
    void kvStorage.save(SEEN_KEY, true);
  };
  return (
    <ModalSheet
      isOpen={isMyTurn}
      backdropOpacity={0.7}
      backButtonClose={false}
      onDismiss={close}
      label={I18n.t('projectV2.demoTitle')}
      style={styles.box}
    >
      <View style={styles.pictures}>
        <Picture source={getImage(I18n.t('imgPath.Project5_Project_TryPro'))} style={styles.picture} />
        <Picture source={getImage(I18n.t('imgPath.Project5_Project_TryShareDemo'))} style={styles.share} />
      </View>
      <Text role="heading" style={styles.title}>
        {I18n.t('projectV2.demoTitle')}
      </Text>
      <Text style={styles.text}>{I18n.t('projectV2.demoText')}</Text>
      <Button type="primary" onPress={close}>
        {I18n.t('common.gotit')}
      </Button>
    </ModalSheet>
  );
}

const styles = StyleSheet.create({
  box: { gap: space.m, padding: space.l },
  pictures: { alignItems: 'center' },
  picture: { width: 130 },
  share: { width: 200 },
  title: { ...type.title, textAlign: 'center' },
  text: { ...type.text, color: Colors.text2, textAlign: 'center' },
});
