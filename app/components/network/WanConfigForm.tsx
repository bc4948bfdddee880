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
  /** Gets the line after each change. */
  inputCallBack: (line: WanConfig) => void;
};

const tabs = [
  { value: 'pppoe', text: 'OfficeScene.pppoEAccount' },
  { value: 'dhcp', text: 'OfficeScene.dynamicDHCP' },
  { value: 'static', text: 'OfficeScene.staticIP' },
];

const lineOf = (currentLine: WanConfig = {}): Line => {
  const {
    proto,
    username = '',
    user = username,
    password = '',
    ip = '',
    mask = '',
    gateway = '',
    dns = '',
  } = currentLine;
  const { vlanTagging = false, vlanId = '' } = currentLine;
  const isKnown = proto === 'pppoe' || proto === 'static';
  return { proto: isKnown ? proto : 'dhcp', user, password, ip, mask, gateway, dns, vlanTagging, vlanId };
};

/** The settings of an Internet line. */
export function WanConfigForm({
  wanName,
  wanConfig,
  isShowOldConfig = false,
  isNeedConfigDns = true,
  isSupportWanTag = false,
  isShowPppoeLearn = false,
  showPppoeLearnCallBack,
  isChangeTab = true,
  inputCallBack,
}: Props) {
  const [line, setLine] = useState(() => lineOf(isShowOldConfig ? wanConfig : undefined));
  const { proto, user, password, ip, mask, gateway, dns, vlanTagging, vlanId } = line;
  /** The old router takes a while, and the user may type meanwhile. */
  const latest = useRef(line);
  const change = (fields: Partial<Line>) => {
    latest.current = { ...latest.current, ...fields };
    setLine(latest.current);
    inputCallBack({ wanName, ...latest.current });
  };
  const [isLearning, setLearning] = useState(false);
  const isGone = useRef(false);
  useEffect(() => {
    isGone.current = false;
    return () => {
      isGone.current = true;
    };
  }, []);
  const learn = async () => {
    setLearning(true);
    const account = await showPppoeLearnCallBack?.();
    if (isGone.current) return;
    setLearning(false);
    if (account) change({ user: account.user ?? '', password: account.password ?? '' });
  };
  return (
    <View style={styles.form}>
      <Segments
        options={tabs.map(({ value, text }) => ({
          value,
          label: I18n.t(text),
          disabled: !isChangeTab && value !== proto,
        }))}
        value={proto}
        onChange={(chosen) => change({ proto: chosen })}
      />
      {proto === 'pppoe' ? (
        <>
          <Text style={styles.note}>{I18n.t('createNet.inputAccontInfo')}</Text>
          <Field label={I18n.t('createNet.account')}>
            <Input
              value={user}
              onChangeText={(text) => change({ user: text })}
              placeholder={I18n.t('createNet.account')}
              autoCapitalize="none"
              autoCorrect={false}
            />
          </Field>
          <Field label={I18n.t('createNet.password')} help={I18n.t('createNet.forgetPwd')}>
            <Input
              value={password}
              onChangeText={(text) => change({ password: text })}
              placeholder={I18n.t('createNet.password')}
              secureTextEntry
            />
          </Field>
          {isShowPppoeLearn ? (
            <Press role="link" reach={12} disabled={isLearning} onPress={() => void learn()} style={styles.learn}>
              <Text aria-live="polite" style={[styles.link, isLearning && styles.waiting]}>
                {I18n.t(isLearning ? 'createNet.learning' : 'createNet.importCredential')}
              </Text>
            </Press>
          ) : null}
        </>
      ) : null}
      {proto === 'dhcp' ? <Text style={styles.note}>{I18n.t('createNet.dhcpTip')}</Text> : null}
      {proto === 'static' ? (
        <AddressFields value={{ ip, mask, gateway, ...(isNeedConfigDns && { dns }) }} onChange={change} />
      ) : null}
      {isSupportWanTag ? (
        <Field
          label={I18n.t('createNet.vlanTagged')}
          extra={
            <Switch
              value={vlanTagging}
              onChange={(on) => change({ vlanTagging: on })}
              accessibilityLabel={I18n.t('createNet.vlanTagged')}
            />
          }
        />
      ) : null}
      {isSupportWanTag && vlanTagging ? (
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
