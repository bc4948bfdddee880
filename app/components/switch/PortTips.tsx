/*
 * Shows a sheet with a list of pictures, each with an optional note, above one button that closes
 * it. The backdrop and the back button are switched off and the head gets no `onClose`, so the
 * user leaves through that button, whose `close` comes from `ModalSheet`.
 */
import { StyleSheet, Text, View } from 'react-native';
import { I18n } from '#/core/text/I18n';
import { Button } from '../kit/Button';
import { ModalSheet } from '../overlay/ModalSheet';
import { SheetHead } from '../overlay/SheetHead';
import { getImage } from '../picture/getImage';
import { Picture } from '../picture/Picture';
import { space, type } from '../theme';

type Props = {
  isOpen: boolean;
  title: string;
  /**
   * `picture` is the end of a translation key, and the translation names the image, so each
   * language can have its own. It is also the React key, so it must not occur twice in a list.
   */
  tips: { picture: string; text?: string }[];
  onClosed: () => void;
};

/** A dialog that explains with pictures how a switch's ports can be used. It is closed by its button. */
export const PortTips = ({ isOpen, title, tips, onClosed }: Props) => (
  <ModalSheet isOpen={isOpen} onClosed={onClosed} backdropPressToClose={false} backButtonClose={false} label={title}>
    {(close) => (
      <>
        <SheetHead title={title} />
        <View style={styles.body}>
          {tips.map(({ picture, text }) => (
            <View key={picture} style={styles.tip}>
              <Picture source={getImage(I18n.t(`imgPath.Switch_DevDetailInfoSetAggregation_${picture}`))} />
              {text ? <Text style={type.note}>{text}</Text> : null}
            </View>
          ))}
          <Button type="primary" onPress={close}>
            {I18n.t('common.gotit')}
          </Button>
        </View>
      </>
    )}
  </ModalSheet>
);

const styles = StyleSheet.create({
  body: { gap: space.l, padding: space.l, paddingTop: 0 },
  tip: { gap: space.xs },
});
