/*
 * Draws the VPN settings as controlled inputs and keeps no state of its own: values and the fault
 * come in as props, and each edit goes out as a complete new settings object. The parent decides
 * when a fault is shown and when the inputs are locked.
 */
import { StyleSheet } from 'react-native';
import { addressKeyboard } from '#/components/form/AddressFields';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { Notice } from '#/components/screen/Notice';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { space } from '#/components/theme';
import type { VpnBaseArgs, VpnBaseFault } from '#/core/helpers/checkVpnBaseArgs';
import { isPrivateAddress } from '#/core/privateAddress';
import { I18n } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
import type { RouterPort } from '#/services/device/kov/portPanel';

type Props = {
  baseInfo: VpnBaseArgs;
  /** The Internet line to which the users connect. */
  wan?: RouterPort;
  fault?: VpnBaseFault;
  disabled?: boolean;
  onChange: (baseInfo: VpnBaseArgs) => void;
};

/**
 * The form for a VPN's settings: the key that users need to connect, and the addresses and the name server that they
 * get. Warns if the router can't be reached from the Internet.
 */
export function VpnBaseArgsForm({ baseInfo, wan, fault, disabled, onChange }: Props) {
  const t = I18n.t;
  // Empty without a line, in which case the row shows a dash and a notice says that the line is
  // missing.
  const server = wan?.ipaddr ?? '';
  // A fault names a single field, so at most one input shows an error at a time.
  const errorOf = (name: keyof VpnBaseArgs) => (fault?.field === name ? fault.msg : undefined);
  const inputOf = (name: keyof VpnBaseArgs) => ({
    value: baseInfo[name],
    onChangeText: (text: string) => onChange({ ...baseInfo, [name]: text.trim() }),
    editable: !disabled,
  });
  // Covers just the three addresses. The key has its own field, as it is masked and limited to 64
  // characters.
  const addressField = (name: 'startAddr' | 'endAddr' | 'dns', label: string) => (
    <Field label={t(label)} required error={errorOf(name)}>
      <Input {...inputOf(name)} keyboardType={addressKeyboard} />
    </Field>
  );
  return (
    <>
      <Rows note={t('vpnConfig.serverNote')}>
        <Row title={t('vpnConfig.server')} value={server || '–'} />
      </Rows>
      {wan ? null : <Notice text={t('vpnConfig.noLine')} />}
      {isPrivateAddress(server) ? <Notice text={t('vpnConfig.privateServer')} /> : null}
      <Card style={styles.form}>
        <Field
          label={t('vpnConfig.secretKey')}
          required
          help={sentences(t('vpnConfig.keyHelp'), t('vpnConfig.needsWord'))}
          error={errorOf('secretKey')}
        >
          <Input {...inputOf('secretKey')} secureTextEntry maxLength={64} />
        </Field>
      </Card>
      <Card title={t('vpnConfig.forUsers')} style={styles.form}>
        {addressField('startAddr', 'IpManager.startIp')}
        {addressField('endAddr', 'IpManager.endIp')}
        {addressField('dns', 'vpnConfig.dns')}
      </Card>
    </>
  );
}

const styles = StyleSheet.create({ form: { gap: space.l } });
