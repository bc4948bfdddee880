import { StyleSheet } from 'react-native';
import { Button } from '#/components/kit/Button';
import { I18n } from '#/core/text/I18n';
import type { useDeviceActions } from './useDeviceActions';

type Actions = Pick<ReturnType<typeof useDeviceActions>, 'restart' | 'isRestarting' | 'mayRestart' | 'isFinding'>;

export const RestartButton = ({ restart, isRestarting, mayRestart, isFinding }: Actions) => (
  <Button
    style={styles.button}
    disabled={!mayRestart}
    loading={isRestarting || isFinding}
    onPress={() => void restart()}
  >
    {I18n.t('devDetail.restart')}
  </Button>
);

// Keeps the text on one line on narrow phones.
const styles = StyleSheet.create({ button: { paddingHorizontal: 2 } });
