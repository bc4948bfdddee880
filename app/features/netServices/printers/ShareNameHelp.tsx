import { ScrollView, StyleSheet, Text } from 'react-native';
import { PopUp } from '#/components/overlay/PopUp';
import type { Drawing } from '#/components/picture/drawing';
import { Picture } from '#/components/picture/Picture';
import { space, tones, type } from '#/components/theme';
import { I18n } from '#/core/text/I18n';

const onComputer: Drawing = {
  kind: 'chain',
  links: 'cable',
  nodes: [
    { icon: 'pc_new', label: 'picture.computer' },
    { icon: 'printer', label: 'utils.printer' },
  ],
};
const shared: Drawing = { kind: 'one', icon: 'printer', mark: { icon: 'share', tone: 'success' } };

/** Explains in a dialog where a computer shows the name under which it shares its printer. */
export function ShareNameHelp({ isOpen, onClose }: { isOpen: boolean; onClose: () => void }) {
  const words = (key: string) => I18n.t(`ConfigCloudPrinter.${key}`);
  return (
    <PopUp
      visible={isOpen}
      coverScreen
      backdropPressToClose
      headTitle={words('helpTitle')}
      sureText={I18n.t('common.gotit')}
      isSureCallBack={onClose}
      onClosed={onClose}
      conetntComponent={
        <ScrollView style={styles.scroll} contentContainerStyle={styles.body}>
          <Text style={type.text}>{words('helpText1')}</Text>
          <Picture source={onComputer} style={styles.picture} />
          <Text style={type.text}>
            {words('helpText2')} <Text style={styles.warning}>{words('helpText3')}</Text>
          </Text>
          <Picture source={shared} style={styles.picture} />
        </ScrollView>
      }
    />
  );
}

const styles = StyleSheet.create({
  scroll: { maxHeight: 400 },
  body: { gap: space.m },
  picture: { width: 220, alignSelf: 'center' },
  warning: { color: tones.warning.text },
});
