import { useEffect, useRef, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { checkWanTagVlan } from '#/model/validators';
import type { WanConfig } from '#/model/wan/WanConfig';
import { AddressFields } from '../form/AddressFields';
import { Press } from '../kit/Press';
import { Switch } from '../kit/Switch';
import { Field } from '../screen/Field';
import { Input } from '../screen/Input';
import { Segments } from '../screen/Segments';
import { space, type } from '../theme';

type Line = Required<
  Pick<WanConfig, 'proto' | 'user' | 'password' | 'ip' | 'mask' | 'gateway' | 'dns' | 'vlanTagging' | 'vlanId'>
>;

type Account = Pick<WanConfig, 'user' | 'password'>;

type Props = {
  wanName: string;
  /** The line as it is now; with `isShowOldConfig` the form begins with it. */
  wanConfig?: WanConfig;
  isShowOldConfig?: boolean;
  isNeedConfigDns?: boolean;
  isSupportWanTag?: boolean;
  /** Offers to read the account from the customer's old router, with `showPppoeLearnCallBack`. */
  isShowPppoeLearn?: boolean;
  showPppoeLearnCallBack?: () => undefined | Promise<Account | undefined>;
  /** False: the line keeps its kind. */
  isChangeTab?: boolean;
  /** The user has pressed "Save", so that empty fields are errors, too. */
  isChecked?: boolean;
  /** Gets the line after each change. */
  inputCallBack: (line: WanConfig) => void;
};

const tabs = [
  { value: 'pppoe', text: 'OfficeScene.pppoEAccount' },
  { value: 'dhcp', text: 'OfficeScene.dynamicDHCP' },
  { value: 'static', text: 'OfficeScene.staticIP' },
];

/** Returns the line's values for the form. Kinds that it doesn't offer count as `dhcp`. */
const lineOf = (line: WanConfig = {}): Line => {
  const { proto, username = '', user = username, password = '', ip = '', mask = '', gateway = '', dns = '' } = line;
  const { vlanTagging = false, vlanId = '' } = line;
  const isOffered = proto === 'pppoe' || proto === 'static';
  return { proto: isOffered ? proto : 'dhcp', user, password, ip, mask, gateway, dns, vlanTagging, vlanId };
};

type FieldsProps = { line: Line; change: (fields: Partial<Line>) => void };

/** A link that reads the account for the Internet from the customer's old router, and fills it in. */
function LearnLink({ learn, change }: Pick<FieldsProps, 'change'> & { learn: Props['showPppoeLearnCallBack'] }) {
  const [isLearning, setLearning] = useState(false);
  const isClosed = useRef(false);
  useEffect(() => {
    isClosed.current = false;
    return () => {
      isClosed.current = true;
    };
  }, []);
  const press = async () => {
    setLearning(true);
    const account = await learn?.();
    if (isClosed.current) return;
    setLearning(false);
    if (account) change({ user: account.user ?? '', password: account.password ?? '' });
  };
  return (
    <Press role="link" reach={12} disabled={isLearning} onPress={() => void press()} style={styles.learn}>
      <Text aria-live="polite" style={[styles.link, isLearning && styles.waiting]}>
        {I18n.t(isLearning ? 'createNet.learning' : 'createNet.importCredential')}
      </Text>
    </Press>
  );
}

/** Returns the error below a field that must not be empty. */
const faultOfEmpty = (text: string, isChecked?: boolean) =>
  isChecked && !text ? I18n.t('components.required') : undefined;

/** Fields for the user name and password that the customer has from his Internet provider. */
const AccountFields = ({ line, change, isChecked }: FieldsProps & Pick<Props, 'isChecked'>) => (
  <>
    <Text style={styles.note}>{I18n.t('createNet.inputAccontInfo')}</Text>
    <Field label={I18n.t('createNet.account')} error={faultOfEmpty(line.user, isChecked)}>
      <Input
        value={line.user}
        onChangeText={(text) => change({ user: text })}
        placeholder={I18n.t('createNet.account')}
        autoCapitalize="none"
        autoCorrect={false}
      />
    </Field>
    <Field
      label={I18n.t('createNet.password')}
      help={I18n.t('createNet.forgetPwd')}
      error={faultOfEmpty(line.password, isChecked)}
    >
      <Input
        value={line.password}
        onChangeText={(text) => change({ password: text })}
        placeholder={I18n.t('createNet.password')}
        secureTextEntry
      />
    </Field>
  </>
);

/** A switch and a number for the VLAN in which some providers deliver the Internet. */
const VlanFields = ({ line: { vlanTagging, vlanId }, change }: FieldsProps) => (
  <>
    <Field
      label={I18n.t('createNet.vlanTagged')}
      extra={
        <Switch
          value={vlanTagging}
          onChange={(isOn) => change({ vlanTagging: isOn })}
          accessibilityLabel={I18n.t('createNet.vlanTagged')}
        />
      }
    />
    {vlanTagging ? (
      <Field
        label={I18n.t('createNet.vlanId')}
        error={checkWanTagVlan(vlanId) ? undefined : I18n.t('switch.vlanIdRule')}
      >
        <Input
          value={vlanId}
          onChangeText={(text) => change({ vlanId: text })}
          placeholder={I18n.t('createNet.vlanRange')}
          keyboardType="numeric"
          maxLength={4}
        />
      </Field>
    ) : null}
  </>
);

/**
 * A form for a gateway's connection to the Internet: with the provider's account, an automatic address or a fixed one.
 * It begins empty; with `isShowOldConfig`, it begins with the values of `wanConfig`. `inputCallBack` gets all values
 * after each change.
 */
export function WanConfigForm({
  wanName,
  wanConfig,
  isShowOldConfig = false,
  isNeedConfigDns = true,
  isSupportWanTag = false,
  isShowPppoeLearn = false,
  showPppoeLearnCallBack,
  isChangeTab = true,
  isChecked,
  inputCallBack,
}: Props) {
  const [line, setLine] = useState(() => lineOf(isShowOldConfig ? wanConfig : undefined));
  /** Asking the old router for the account takes a while, and the user may type meanwhile. */
  const latest = useRef(line);
  const change = (fields: Partial<Line>) => {
    latest.current = { ...latest.current, ...fields };
    setLine(latest.current);
    inputCallBack({ wanName, ...latest.current });
  };
  const { proto, ip, mask, gateway, dns } = line;
  return (
    <View style={styles.form}>
      <Segments
        options={tabs.map(({ value, text }) => ({
          value,
          label: I18n.t(text),
          disabled: !isChangeTab && value !== proto,
        }))}
        value={proto}
        onChange={(newProto) => change({ proto: newProto })}
      />
      {proto === 'pppoe' ? (
        <>
          <AccountFields line={line} change={change} isChecked={isChecked} />
          {isShowPppoeLearn ? <LearnLink learn={showPppoeLearnCallBack} change={change} /> : null}
        </>
      ) : null}
      {proto === 'dhcp' ? <Text style={styles.note}>{I18n.t('createNet.dhcpTip')}</Text> : null}
      {proto === 'static' ? (
        <AddressFields
          value={{ ip, mask, gateway, ...(isNeedConfigDns && { dns }) }}
          onChange={change}
          isChecked={isChecked}
        />
      ) : null}
      {isSupportWanTag ? <VlanFields line={line} change={change} /> : null}
    </View>
  );
}

const styles = StyleSheet.create({
  form: { gap: space.l },
  note: type.note,
  learn: { alignSelf: 'flex-end' },
  link: { ...type.text, color: Colors.blue1 },
  waiting: { color: Colors.text2 },
});
