import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { Button } from '#/components/kit/Button';
import { ModalSheet } from '#/components/overlay/ModalSheet';
import { SheetHead } from '#/components/overlay/SheetHead';
import { space, type } from '#/components/theme';
import { I18n } from '#/core/text/I18n';
import type { DeviceLog } from '#/services/cloud/sceneConfig';

/** Opens a sheet that says what a command changes on a device. Without a command, the sheet is closed. */
export const CommandSheet = ({ command, onClosed }: { command?: DeviceLog; onClosed: () => void }) => (
  <ModalSheet
    isOpen={!!command}
    position="bottom"
    backdropOpacity={0.1}
    backButtonClose={false}
    swipeToClose={false}
    label={command?.execTypeName}
    style={styles.sheet}
    onClosed={onClosed}
  >
    {(close) => (
      <>
        <SheetHead title={command?.execTypeName} />
        <ScrollView style={styles.text}>
          <Text style={type.text}>{command?.confOverview?.split(';').join('\n')}</Text>
        </ScrollView>
        <View style={styles.foot}>
          <Button type="primary" onPress={close}>
            {I18n.t('common.confirm')}
          </Button>
        </View>
      </>
    )}
  </ModalSheet>
);

const styles = StyleSheet.create({
  sheet: { height: 300 },
  text: { flex: 1, paddingHorizontal: space.l },
  foot: { padding: space.l },
});
