import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { Button } from '#/components/kit/Button';
import { ModalSheet } from '#/components/overlay/ModalSheet';
import { SheetHead } from '#/components/overlay/SheetHead';
import { space, type } from '#/components/theme';
import { I18n } from '#/core/text/I18n';
import type { BusinessAbnormality } from '#/services/cloud/businessMap';

type Props = {
  /** The fault to show. Undefined while the sheet is closed. */
  fault?: BusinessAbnormality;
  isBusy: boolean;
  onRepair: (fault: BusinessAbnormality) => void;
  onClosed: () => void;
};

/**
 * Opens a sheet that describes a fault in a VLAN, and what the user can do. If the cloud can repair the fault, a button
 * lets it do so.
 */
export function FaultSheet({ fault, isBusy, onRepair, onClosed }: Props) {
  const title = I18n.t('SmartSceneBusinessTopo.abnormalDetail');
  return (
    <ModalSheet isOpen={!!fault} position="bottom" label={title} onDismiss={onClosed}>
      {(close) => (
        <>
          <SheetHead title={title} onClose={close} />
          <ScrollView style={styles.scroll} contentContainerStyle={styles.text}>
            <Text style={type.text}>{fault?.desc || '--'}</Text>
            {fault?.advise ? (
              <View>
                <Text style={type.label}>{I18n.t('common.processSuggestion')}</Text>
                <Text style={type.text}>{fault.advise}</Text>
              </View>
            ) : null}
          </ScrollView>
          {fault?.resolveType === 'ONEKEY' ? (
            <View style={styles.foot}>
              <Button type="primary" loading={isBusy} onPress={() => onRepair(fault)}>
                {I18n.t('SmartSceneBusinessTopo.oneKeyResolve')}
              </Button>
            </View>
          ) : null}
        </>
      )}
    </ModalSheet>
  );
}

const styles = StyleSheet.create({
  scroll: { flexShrink: 1, paddingHorizontal: space.l },
  text: { gap: space.m, paddingBottom: space.l },
  foot: { padding: space.l, paddingTop: 0 },
});
