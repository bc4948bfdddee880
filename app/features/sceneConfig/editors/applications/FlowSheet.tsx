import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Button } from '#/components/kit/Button';
import { ModalSheet } from '#/components/overlay/ModalSheet';
import { SheetHead } from '#/components/overlay/SheetHead';
import { tell } from '#/components/overlay/tell';
import { space, type } from '#/components/theme';
import { I18n } from '#/core/text/I18n';
import { RateFields, type Rates } from '../RateFields';

type Props = {
  title: string;
  rates: Rates;
  /** Says to which clients the speeds apply. */
  note?: string;
  /** Returns what is wrong with the speeds, if anything. */
  onConfirm: (rates: Rates) => string | undefined;
  /** Removes the policy. */
  onRemove?: () => void;
  onClose: () => void;
};

/**
 * Opens a sheet in which the user sets a download and an upload speed. "Confirm" passes them to `onConfirm`, and closes
 * the sheet unless that returns what is wrong with them.
 */
export function FlowSheet({ title, rates: initialRates, note, onConfirm, onRemove, onClose }: Props) {
  const [rates, setRates] = useState(initialRates);
  const confirm = () => {
    const fault = onConfirm(rates);
    if (fault) tell('common.notice', fault);
    else onClose();
  };
  return (
    <ModalSheet isOpen position="bottom" label={title} onDismiss={onClose}>
      <SheetHead title={title} onClose={onClose} />
      <View style={styles.body}>
        <RateFields {...rates} onChange={setRates} />
        {note ? <Text style={type.note}>{note}</Text> : null}
        <View style={styles.buttons}>
          {onRemove ? (
            <View style={styles.button}>
              <Button onPress={onRemove}>{I18n.t('pageFlowCtrl.closePolicy')}</Button>
            </View>
          ) : null}
          <View style={styles.button}>
            <Button type="primary" onPress={confirm}>
              {I18n.t('common.confirm')}
            </Button>
          </View>
        </View>
      </View>
    </ModalSheet>
  );
}

const styles = StyleSheet.create({
  body: { gap: space.l, padding: space.l, paddingTop: 0 },
  buttons: { flexDirection: 'row', gap: space.m },
  button: { flex: 1 },
});
