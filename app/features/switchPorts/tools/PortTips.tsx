import { StyleSheet, View } from 'react-native';
import { Button } from '#/components/kit/Button';
import { ModalSheet } from '#/components/overlay/ModalSheet';
import { SheetHead } from '#/components/overlay/SheetHead';
import { getImage } from '#/components/picture/getImage';
import { Picture } from '#/components/picture/Picture';
import { space } from '#/components/theme';
import { I18n } from '#/core/text/I18n';

const pictures = ['NormalLongTips', 'LongTips'];

/** How far a port reaches, without long reach and with it. */
export const PortTips = ({ isOpen, onClosed }: { isOpen: boolean; onClosed: () => void }) => (
  <ModalSheet
    isOpen={isOpen}
    onClosed={onClosed}
    backdropPressToClose={false}
    backButtonClose={false}
    label={I18n.t('switch.portInfo')}
  >
    {(close) => (
      <>
        <SheetHead title={I18n.t('switch.portInfo')} />
        <View style={styles.body}>
          {pictures.map((name) => (
            <Picture key={name} source={getImage(I18n.t(`imgPath.Switch_DevDetailInfoSetAggregation_${name}`))} />
          ))}
          <Button type="primary" onPress={close}>
            {I18n.t('common.gotit')}
          </Button>
        </View>
      </>
    )}
  </ModalSheet>
);

const styles = StyleSheet.create({ body: { gap: space.l, padding: space.l, paddingTop: 0 } });
