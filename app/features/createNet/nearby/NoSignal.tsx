import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { Button } from '#/components/kit/Button';
import { ModalSheet } from '#/components/overlay/ModalSheet';
import { SheetHead } from '#/components/overlay/SheetHead';
import { space, type } from '#/components/theme';
import { navigate } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';

type Props = { isOpen: boolean; onClosed: () => void };

/** Tells users who don't see a new device's Wi-Fi three things to try, and lets them send feedback. */
export function NoSignal({ isOpen, onClosed }: Props) {
  const t = I18n.t;
  const openFeedback = () => {
    trackEvent(eventRecords.FaqForT, { fromPage: t('FindDev.wifiPage') });
    onClosed();
    navigate('Suggestion');
  };
  return (
    <ModalSheet
      isOpen={isOpen}
      onDismiss={onClosed}
      position="bottom"
      swipeToClose={false}
      label={t('FindDev.notFindSignal')}
    >
      <SheetHead title={t('FindDev.notFindSignal')} onClose={onClosed} />
      <ScrollView contentContainerStyle={styles.body}>
        {[1, 2, 3].map((way) => (
          <View key={way}>
            <Text style={type.name}>{t(`FindDev.methodTip${way}`)}</Text>
            <Text style={type.text}>{t(`FindDev.method${way}`)}</Text>
          </View>
        ))}
        <Button onPress={openFeedback}>{t('FindDev.btnText')}</Button>
      </ScrollView>
    </ModalSheet>
  );
}

const styles = StyleSheet.create({ body: { paddingHorizontal: space.l, paddingBottom: space.l, gap: space.l } });
