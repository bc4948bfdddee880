import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { Button } from '../kit/Button';
import { space, type } from '../theme';
import { ModalSheet } from './ModalSheet';
import { SheetHead } from './SheetHead';

type Props = {
  isAwait?: string;
  /** The invitation has been shared, so help can come. */
  shareBegin?: boolean;
  callbackVideo?: () => void;
  onClosed?: () => void;
};

/**
 * A sheet with a button that starts a support call by video, once the user has invited a helper. With `isAwait` it also
 * says that the invitation has been sent.
 */
export const RemotePushReceive = ({ isAwait, shareBegin = false, callbackVideo, onClosed }: Props) => (
  <ModalSheet
    isOpen={shareBegin}
    position="bottom"
    backdropPressToClose={false}
    onClosed={onClosed}
    label={I18n.t('components.videoHelp')}
  >
    {(close) => (
      <>
        <SheetHead title={I18n.t('components.videoHelp')} onClose={close} />
        <View style={styles.body}>
          {isAwait ? (
            <View style={styles.waiting}>
              <ActivityIndicator aria-hidden color={Colors.primary5} />
              <Text style={styles.text}>{I18n.t('components.videoHelpWaits')}</Text>
            </View>
          ) : null}
          <Button type="primary" onPress={() => callbackVideo?.()}>
            {I18n.t('components.startVideo')}
          </Button>
        </View>
      </>
    )}
  </ModalSheet>
);

const styles = StyleSheet.create({
  body: { padding: space.l, gap: space.l },
  waiting: { flexDirection: 'row', gap: space.m, alignItems: 'center' },
  text: { ...type.text, color: Colors.text2, flex: 1 },
});
