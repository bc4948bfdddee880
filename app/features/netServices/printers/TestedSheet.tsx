import { StyleSheet, Text, View } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { Button } from '#/components/kit/Button';
import { ModalSheet } from '#/components/overlay/ModalSheet';
import { SheetHead } from '#/components/overlay/SheetHead';
import { space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';

type Props = { isOpen: boolean; onDismiss: () => void; onShare: () => void };

/** A sheet that opens after a successful test page, and offers to share the printer. */
export function TestedSheet({ isOpen, onDismiss, onShare }: Props) {
  const words = (key: string) => I18n.t(`CloudPrinter.${key}`);
  return (
    <ModalSheet
      isOpen={isOpen}
      coverScreen
      backButtonClose={false}
      label={words('congratulation')}
      onDismiss={onDismiss}
    >
      {(close) => (
        <>
          <SheetHead title={words('congratulation')} onClose={close} />
          <View style={styles.body}>
            <Text style={type.name}>{words('next')}</Text>
            <Text style={type.text}>{words('nextText')}</Text>
            <Button
              type="primary"
              icon={<Iconfont name="share" size={20} color={Colors.bg3} />}
              onPress={() => {
                close();
                onShare();
              }}
              style={styles.button}
            >
              {words('sharePrinterUrl')}
            </Button>
          </View>
        </>
      )}
    </ModalSheet>
  );
}

const styles = StyleSheet.create({
  body: { gap: space.s, paddingHorizontal: space.l, paddingBottom: space.l },
  button: { marginTop: space.m },
});
