import { StyleSheet, Text } from 'react-native';
import { AppUpdateModal } from '#/components/feedback/AppUpdateModal';
import { Progress } from '#/components/kit/Progress';
import { type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n, withUnit } from '#/core/text/I18n';
import { type Release, useInstall } from '#/features/appPages';

type Props = { visible: boolean; release: Release | undefined; onClose: () => void };

/** Offers a newer version of the application. If the user agrees, installs it and shows the progress. */
export function UpdateModal({ visible, release, onClose }: Props) {
  const { percent, error, start } = useInstall(release);
  const busy = percent !== undefined;
  return (
    <AppUpdateModal
      visible={visible}
      title={I18n.t('update.found', { version: release?.version })}
      notes={release?.notes}
      cancelText={I18n.t('common.processNextTime')}
      confirmText={I18n.t(busy ? 'update.running' : 'update.now')}
      onCancel={onClose}
      onConfirm={busy ? undefined : () => void start()}
      answerStyle={styles.answer}
      style={styles.card}
    >
      {error ? (
        <Text role="alert" style={styles.error}>
          {error}
        </Text>
      ) : null}
      {busy ? (
        <>
          <Text style={styles.figure}>{withUnit(percent, '%')}</Text>
          <Progress
            percent={percent}
            accessibilityLabel={I18n.t('update.running')}
            style={styles.track}
            barStyle={styles.bar}
          />
        </>
      ) : null}
    </AppUpdateModal>
  );
}

const styles = StyleSheet.create({
  card: { width: 280, height: 333.3, borderRadius: 11 },
  answer: { fontSize: 17 },
  error: { ...type.text, color: Colors.danger5 },
  figure: { fontSize: 40, lineHeight: 48, fontWeight: '700', color: Colors.text0, textAlign: 'center' },
  track: { height: 2, marginBottom: 12 },
  bar: { height: 2, backgroundColor: Colors.success5 },
});
