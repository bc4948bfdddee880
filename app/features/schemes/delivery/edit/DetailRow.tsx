/*
 * Shows one device as a row that unfolds into its serial number, addresses and accounts. Facts
 * without a value leave no gap, since their lines render nothing. Whether the row is open and
 * whether a password can be read is kept here, while deleting is left to the parent through
 * `onRemove`.
 */
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { Press } from '#/components/kit/Press';
import { Row } from '#/components/screen/Row';
import { space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { macText } from '#/core/helpers/mac';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import { RowTools } from '../../RowTools';
import { type DeliveryDeviceDetailRow, isOwnRow } from '../records';
import { typeLabel } from './deviceTypes';

const t = I18n.t;

/**
 * An undefined or empty value gives no line at all, so callers can pass optional fields unchecked.
 */
const Line = ({ label, value }: { label: string; value?: string }) =>
  value ? (
    <View style={styles.line}>
      <Text style={styles.label}>{label}</Text>
      <Text style={styles.value}>{value}</Text>
    </View>
  ) : null;

/** A line with the name and password for a device. The password is hidden until the user presses the eye. */
function Account({ label, name = '', password = '' }: { label: string; name?: string; password?: string }) {
  // Each account has its own state, so showing the web password leaves the telnet one hidden.
  // Folding the row unmounts both, and they are hidden again when it is next opened.
  const [isShown, setShown] = useState(false);
  // One of the two is enough for a line: the name 'admin' without a password reads 'admin / ' and
  // has no eye. The mask has a fixed length, so it doesn't tell how long the password is.
  if (!name && !password) return null;
  return (
    <View style={styles.line}>
      <Text style={styles.label}>{label}</Text>
      <Text style={styles.value}>{`${name} / ${isShown || !password ? password : '••••••••'}`}</Text>
      {password ? (
        <Press
          reach={12}
          aria-label={labelled(t(isShown ? 'components.hidePassword' : 'components.showPassword'), label)}
          onPress={() => setShown(!isShown)}
        >
          <Iconfont name={isShown ? 'mimabukejian' : 'mimakejian'} size={20} color={Colors.text3} />
        </Press>
      ) : null}
    </View>
  );
}

/**
 * `isBusy` belongs to the whole list, not to this row: while one device is being deleted, the
 * delete tools of the others are disabled too.
 */
type Props = { row: DeliveryDeviceDetailRow; isBusy: boolean; onRemove: () => void };

/**
 * A row with one device of the report. A press unfolds all its data. The user can delete devices that he has added
 * himself.
 */
export function DetailRow({ row, isBusy, onRemove }: Props) {
  const [isOpen, setOpen] = useState(false);
  // An alias goes in brackets: the model 'X1' with the alias 'Lobby' gives 'X1 (Lobby)'. The
  // delete tool gets the same name as the title.
  const { productClass, aliasName } = row;
  const name = aliasName ? `${productClass} (${aliasName})` : productClass;
  return (
    <>
      <Row
        title={name}
        note={typeLabel(row.productType)}
        unfolded={isOpen}
        onPress={() => setOpen(!isOpen)}
        control={
          isOwnRow(row) ? (
            <RowTools
              name={name}
              tools={[{ icon: 'shanchu', label: t('common.delete'), onPress: onRemove }]}
              disabled={isBusy}
            />
          ) : undefined
        }
      />
      {isOpen ? (
        <View style={styles.facts}>
          <Line label={t('deliveryReport.serialNum')} value={row.sn} />
          <Line label={t('deliveryReport.macAddr')} value={row.mac && macText(row.mac)} />
          <Line label={t('deliveryReport.IPAddr')} value={row.localIp} />
          <Account label={t('deliveryReport.webAccount')} name={row.webName} password={row.webPassword} />
          <Account label={t('deliveryReport.telnetAccount')} name={row.telnetName} password={row.telnetPassword} />
        </View>
      ) : null}
    </>
  );
}

/**
 * The fixed width of the labels lines up the values below each other. A value takes the remaining
 * space, which puts the eye at the end of its line.
 */
const styles = StyleSheet.create({
  facts: { gap: space.s, paddingHorizontal: space.l, paddingBottom: space.m },
  line: { flexDirection: 'row', alignItems: 'center', gap: space.m },
  label: { ...type.text, color: Colors.text2, width: 108 },
  value: { ...type.text, flex: 1 },
});
