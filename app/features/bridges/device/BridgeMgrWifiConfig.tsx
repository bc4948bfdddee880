import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { askToSave } from '#/components/overlay/askToConfirm';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { Notice } from '#/components/screen/Notice';
import { ReadingScreen } from '#/components/screen/ReadingScreen';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { SwitchRow } from '#/components/screen/SwitchRow';
import { useWayBack } from '#/components/screen/useWayBack';
import { space, type } from '#/components/theme';
import { useFormBaseline } from '#/core/changes/useFormBaseline';
import { useWrite } from '#/core/changes/useWrite';
import { changedIn } from '#/core/helpers/changedIn';
import { toast } from '#/core/helpers/toast';
import { back, type ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
import { useRead } from '#/core/useRead';
import { bridgesKey, useBridge } from '../access/useBridge';
import { isSameWifi, type MgrWifi, mgrWifiFaults, readMgrWifi, riskOfWifi, SeveralWifis, saveMgrWifi } from './mgrWifi';

type Props = ScreenProps<'BridgeMgrWifiConfig'>;

const headOf = ({ params }: Props['route']) => ({
  title: I18n.t('netBridgeMng.wholeNetworkControl'),
  subtitle: params.network.networkName,
});

/**
 * Reads the Wi-Fi over which phones manage all wireless bridges of a project, and lets the user change it. If the
 * bridges have different Wi-Fis, only says so.
 */
export default function BridgeMgrWifiConfig({ route }: Props) {
  const { params } = route;
  useHeader(headOf(route));
  const runAtBridge = useBridge(params);
  const query = useRead(['wifi of bridges', route.key], async () => {
    try {
      return { wifi: await readMgrWifi(runAtBridge) };
    } catch (error) {
      if (error instanceof SeveralWifis) return { reason: error.message };
      throw error;
    }
  });
  return (
    <ReadingScreen query={query}>
      {({ wifi, reason }) =>
        wifi ? (
          <WifiForm route={route} currentWifi={wifi} save={(changes) => saveMgrWifi(runAtBridge, params, changes)} />
        ) : (
          <Screen>
            <Notice text={reason} />
          </Screen>
        )
      }
    </ReadingScreen>
  );
}

type FormProps = Props & { currentWifi: MgrWifi; save: (changes: Partial<MgrWifi>) => Promise<void> };

/** Edits the name and the password of the bridges' Wi-Fi, and switches it on or off. */
function WifiForm({ route, currentWifi, save }: FormProps) {
  const t = I18n.t;
  const { network, fromNimbo } = route.params;
  const [before] = useState(currentWifi);
  const [wifi, setWifi] = useState(before);
  /** Not trimmed: a blank at the end may precede another word. */
  const [typedName, setTypedName] = useState(before.ssidName);
  const [isChecked, setChecked] = useState(false);
  const { isOpenWifi, password, isHideWifi } = wifi;
  const { base, noteTry } = useFormBaseline(wifi, before);
  const change = (fields: Partial<MgrWifi>) => setWifi((current) => ({ ...current, ...fields }));
  const faults = mgrWifiFaults(wifi);
  const shownFaults = isChecked ? faults : undefined;
  const write = useWrite(
    async () => {
      trackEvent(eventRecords.evBridgeConfigSSid, undefined, { network, fromNimbo });
      noteTry();
      await save(changedIn(wifi, base));
    },
    bridgesKey(network),
    () => {
      toast.showCenterTips(t('common.saveConfigOk'));
      back(route);
    },
    { name: `wifi of bridges ${network.lnid}` },
  );
  const checkAndSave = () => {
    setChecked(true);
    if (!faults.ssidName && !faults.password) askToSave(riskOfWifi(network, before), write.run);
  };
  const isChanged = !isSameWifi(wifi, base);
  useHeader({ ...headOf(route), onBack: useWayBack(route, isChanged && !write.isBusy) });
  return (
    <Screen
      isLocked={write.isBusy}
      foot={
        <View style={styles.foot}>
          {isChanged && before.isOpenWifi ? (
            <Text style={type.note}>
              {t(isOpenWifi ? 'netBridgeMng.phonesJoinAgain' : 'netBridgeMng.ownWifiStays')}
            </Text>
          ) : null}
          <Button type="primary" loading={write.isBusy} disabled={!isChanged} onPress={checkAndSave}>
            {t('createNet.save')}
          </Button>
        </View>
      }
    >
      <Text style={type.text}>{t('netBridgeMng.connectionBridgeDeviceCanManaged')}</Text>
      <Rows>
        <SwitchRow
          title={t('netBridgeMng.openBridgeManage')}
          value={isOpenWifi}
          onChange={(isOn) => change({ isOpenWifi: isOn })}
        />
      </Rows>
      {isOpenWifi ? (
        <>
          <Card>
            <Field label={t('createNet2.WiFiName')} error={shownFaults?.ssidName}>
              <Input
                value={typedName}
                onChangeText={(text) => {
                  setTypedName(text);
                  change({ ssidName: text.trim() });
                }}
                placeholder={t('netBridgeMng.pleaseEnterWifiName')}
                clear
              />
            </Field>
            <Field
              label={t('createNet2.WiFiPwd')}
              help={sentences(t('customizeScene.wifiPwdFormat'), !password && t('netBridgeMng.noWifiPassword'))}
              error={shownFaults?.password}
            >
              <Input value={password} onChangeText={(text) => change({ password: text })} secureTextEntry clear />
            </Field>
          </Card>
          <Rows>
            <SwitchRow
              title={t('netBridgeMng.hideWifi')}
              note={t('netBridgeMng.addConnectionManuallyAfterHiding')}
              value={isHideWifi}
              onChange={(isOn) => change({ isHideWifi: isOn })}
            />
          </Rows>
        </>
      ) : null}
    </Screen>
  );
}

const styles = StyleSheet.create({ foot: { gap: space.s } });
