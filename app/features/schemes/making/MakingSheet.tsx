import { StyleSheet, Text, View } from 'react-native';
import { ActivityIndicator } from '#/components/kit/ActivityIndicator';
import { Button } from '#/components/kit/Button';
import { ModalSheet } from '#/components/overlay/ModalSheet';
import { space, type } from '#/components/theme';
import { I18n } from '#/core/text/I18n';

/**
 * Asks the user to wait while the cloud makes a quote. If he goes back to his answers, the quote is made all the same.
 */
export const MakingSheet = ({ isOpen, onHide }: { isOpen: boolean; onHide: () => void }) => (
  <ModalSheet isOpen={isOpen} backdropPressToClose={false} onDismiss={onHide} label={title()}>
    {(close) => (
      <View style={styles.box}>
        <ActivityIndicator size="large" />
        <View role="status" style={styles.words}>
          <Text style={type.header}>{title()}</Text>
          <Text style={type.note}>{I18n.t('common.pleaseWait')}</Text>
        </View>
        <Button onPress={close} style={styles.button}>
          {I18n.t('makeSchemes.backPreStep')}
        </Button>
      </View>
    )}
  </ModalSheet>
);

const title = () => I18n.t('makeSchemes.makingSchemes');

const styles = StyleSheet.create({
  box: { alignItems: 'center', gap: space.l, padding: space.xl },
  button: { alignSelf: 'stretch' },
  words: { alignItems: 'center', gap: space.xs },
});
