import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { Button } from '#/components/kit/Button';
import { ModalSheet } from '#/components/overlay/ModalSheet';
import { Picture } from '#/components/picture/Picture';
import { space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n, numberText } from '#/core/text/I18n';
import { rankOf, spentTime } from './creationTime';

type Props = { milliseconds: number; reward?: string };

/**
 * Opens a dialog that praises the installer for the short time in which he created the network, and names his reward.
 * Once closed, it stays closed.
 */
export function CreationTime({ milliseconds, reward }: Props) {
  const t = I18n.t;
  const [isOpen, setOpen] = useState(true);
  const close = () => setOpen(false);
  const { ratio, picture } = rankOf(milliseconds);
  const title = t('createNet.doneIn', { time: spentTime(milliseconds) });
  return (
    <ModalSheet isOpen={isOpen} onDismiss={close} label={title} style={styles.box}>
      <View style={styles.picture}>
        <Picture source={picture} style={{ width: 120 }} />
      </View>
      <Text role="heading" style={[type.title, styles.centred]}>
        {title}
      </Text>
      <Text style={[type.text, styles.centred]}>{t('createNet.exceedWholeUser', { ratio: numberText(ratio) })}</Text>
      {reward ? (
        <View style={styles.reward}>
          <Iconfont name="star-outline" color={Colors.primary5} />
          <Text style={type.text}>{reward}</Text>
        </View>
      ) : null}
      <Button type="primary" onPress={close}>
        {t('createNet.know')}
      </Button>
    </ModalSheet>
  );
}

const styles = StyleSheet.create({
  box: { gap: space.m, padding: space.l },
  picture: { alignItems: 'center' },
  centred: { textAlign: 'center' },
  reward: { flexDirection: 'row', justifyContent: 'center', alignItems: 'center', gap: space.s },
});
