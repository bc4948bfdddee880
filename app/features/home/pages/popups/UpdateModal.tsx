import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { Press } from '#/components/kit/Press';
import { ModalSheet } from '#/components/overlay/ModalSheet';
import { getImage } from '#/components/picture/getImage';
import { Picture } from '#/components/picture/Picture';
import { fill, hairline, space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import type { Release } from '../update/release';
import { useInstall } from '../update/useInstall';

type Props = { visible: boolean; release: Release | undefined; onClose: () => void };

/** Offers a newer version and installs it on the spot. */
export function UpdateModal({ visible, release, onClose }: Props) {
  const { percent, error, start } = useInstall(release);
  const busy = percent !== undefined;
  const title = I18n.t('update.found', { version: release?.version });
  return (
    <ModalSheet
      isOpen={visible}
      backdropOpacity={0.5}
      backdropPressToClose={false}
      onDismiss={onClose}
      label={title}
      style={styles.card}
    >
      <View style={styles.head}>
        <Picture source={getImage('updateBg')} style={styles.picture} />
        <Text role="heading" style={styles.title}>
          {title}
        </Text>
      </View>
      {busy ? (
        <View role="progressbar" aria-valuenow={percent} style={styles.progress}>
          <Text style={styles.figure}>{percent} %</Text>
          <View style={styles.track}>
            <View style={[styles.bar, { width: `${percent}%` }]} />
          </View>
        </View>
      ) : (
        <ScrollView style={styles.scroll} contentContainerStyle={styles.notes}>
          {error ? (
            <Text role="alert" style={styles.error}>
              {error}
            </Text>
          ) : null}
          {release?.notes?.map((note) => (
            <Text key={note} style={type.text}>
              {note}
            </Text>
          ))}
        </ScrollView>
      )}
      <View style={styles.answers}>
        <Press onPress={onClose} style={styles.answer} pressedStyle={styles.pressed}>
          <Text style={styles.later}>{I18n.t('common.processNextTime')}</Text>
        </Press>
        <Press disabled={busy} onPress={() => void start()} style={[styles.answer, styles.second]}>
          <Text style={styles.now}>{I18n.t(busy ? 'update.running' : 'update.now')}</Text>
        </Press>
      </View>
    </ModalSheet>
  );
}

const styles = StyleSheet.create({
  card: { width: 280, height: 333.3, borderRadius: 11, overflow: 'hidden' },
  head: { height: 104, alignItems: 'center', justifyContent: 'center', paddingHorizontal: space.l },
  picture: { ...fill, width: '100%', height: '100%' },
  title: { ...type.title, color: Colors.white, textAlign: 'center' },
  scroll: { flex: 1 },
  notes: { padding: space.l, gap: space.s },
  error: { ...type.text, color: Colors.danger5 },
  progress: { flex: 1, justifyContent: 'center', gap: space.m, paddingHorizontal: space.xl },
  figure: { fontSize: 40, lineHeight: 48, fontWeight: '700', color: Colors.text0, textAlign: 'center' },
  track: { height: 2, backgroundColor: Colors.line2 },
  bar: { height: 2, backgroundColor: Colors.success5 },
  answers: { ...hairline, height: 54, flexDirection: 'row' },
  answer: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  second: { borderLeftWidth: StyleSheet.hairlineWidth, borderColor: Colors.line2 },
  pressed: { backgroundColor: Colors.bg1 },
  later: { fontSize: 17, lineHeight: 22, color: Colors.text3 },
  now: { fontSize: 17, lineHeight: 22, fontWeight: '600', color: Colors.primary5 },
});
