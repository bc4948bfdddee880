import { useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { ask as askUser } from '#/components/overlay/ask';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { LateNotice } from '#/components/screen/LateNotice';
import { ReadingScreen } from '#/components/screen/ReadingScreen';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { useWayBack } from '#/components/screen/useWayBack';
import { useWrite } from '#/core/changes/useWrite';
import { toast } from '#/core/helpers/toast';
import { back, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import type { BridgeDevice } from '../projects/BridgeProject';
import { NoProject } from '../projects/NoProject';
import { nbDbGetDevice } from '../projects/nbDb';
import { olderBridgeKey, useOlderBridge } from '../projects/olderBridge';
import { bridgeName } from '../projects/oneBridge';
import { useTypedText } from '../projects/useTypedText';
import { applyChanges } from '../setup/applyChanges';
import { BridgeAddressForm } from '../setup/BridgeAddressForm';
import { ChannelRow } from '../setup/ChannelRow';
import { type BridgeAddress, checkNewPassword, isGoodAddress, isSameAddress } from '../setup/settings';
import { type BridgeSettings, readSettings } from './readSettings';

type Props = ScreenProps<'NetBrideConfigModify'>;

const headOf = (bridge: BridgeDevice | null) => ({
  title: I18n.t('netBridgeMng.bridgeSettings'),
  subtitle: bridge ? bridgeName(bridge) : undefined,
});

/** Address, channel and password of a bridge that was set up before. */
export default function NetBrideConfigModify({ route }: Props) {
  const bridge = nbDbGetDevice(null, null, route.params?.mac ?? '');
  useHeader(headOf(bridge));
  return bridge ? <Settings route={route} mac={bridge.mac} /> : <NoProject />;
}

type PageProps = { route: Props['route']; mac: string };

function Settings({ route, mac }: PageProps) {
  const runAtBridge = useOlderBridge({ mac });
  const query = useRead(olderBridgeKey({ mac }, 'settings', route.key), () => runAtBridge(readSettings));
  return (
    <ReadingScreen query={query} failure={I18n.t('netBridgeMng.settingsUnread')}>
      {(settings) => <SettingsForm route={route} mac={mac} currentSettings={settings} />}
    </ReadingScreen>
  );
}

/**
 * Edits the address, channel and password of an older wireless bridge. Writes only what the user changes, after a
 * warning if that interrupts the link.
 */
function SettingsForm({ route, mac, currentSettings }: PageProps & { currentSettings: BridgeSettings }) {
  const t = I18n.t;
  const { role, radio, pairCode, rootSsid } = currentSettings;
  // Undefined until the user edits it, so that the bridge's current value is shown, also after a partly taken change.
  const [address = currentSettings.address, setAddress] = useState<BridgeAddress>();
  const [channel = radio.channel, setChannel] = useState<string>();
  const { typedText: password, setTypedText: setPassword, fault, setFault } = useTypedText();
  const changes = {
    ...(!isSameAddress(address, currentSettings.address) && { address }),
    ...(channel !== radio.channel && { channel }),
    ...(password && { password }),
  };
  const runAtBridge = useOlderBridge({ mac }, { staysOnCancel: true });
  const [saveFault, setSaveFault] = useState<string>();
  const save = useWrite(
    () => applyChanges(runAtBridge, mac, changes),
    olderBridgeKey({ mac }),
    () => {
      toast.showCenterTips(t('common.saveConfigOk'));
      back(route);
    },
    { name: `settings ${mac}`, setFault: setSaveFault },
  );
  const hasChanges = Object.keys(changes).length > 0;
  useHeader({ ...headOf(nbDbGetDevice(null, null, mac)), onBack: useWayBack(route, hasChanges && !save.isBusy) });
  const askToSave = () => {
    const passwordFault = password && checkNewPassword(password);
    setFault(passwordFault);
    if (passwordFault) return;
    if (!changes.address && !changes.channel) return save.run();
    askUser({
      title: t('netBridgeMng.saveWithBreak'),
      message: t('netBridgeMng.linkDisconnection'),
      buttons: [
        { text: t('common.cancel'), style: 'cancel' },
        { text: t('netBridgeMng.affirm'), onPress: save.run },
      ],
    });
  };
  const isReady = hasChanges && (!changes.address || isGoodAddress(address));
  return (
    <Screen
      isLocked={save.isBusy}
      foot={
        <Button type="primary" disabled={!isReady} loading={save.isBusy} onPress={askToSave}>
          {t('netBridgeMng.save')}
        </Button>
      }
    >
      {saveFault ? <LateNotice tone="danger" text={saveFault} /> : null}
      <BridgeAddressForm value={address} onChange={setAddress} />
      <Rows>
        {role === 'AP' ? (
          <ChannelRow band={radio.type} value={channel} onChange={setChannel} />
        ) : (
          <Row icon="access-point" title={t('common.channel')} note={t('netBridgeMng.channelAtRecorder')} />
        )}
        {/* Bridges with an unusual Wi-Fi between them (`rootSsid`) have no pairing code. */}
        <Row
          icon="link-variant"
          title={t(rootSsid ? 'netBridgeMng.nameOfBridge' : 'netBridgeMng.pairCode')}
          value={pairCode ?? rootSsid ?? t('common.unknow')}
        />
      </Rows>
      <Card>
        <Field label={t('netBridgeMng.newPasswordOfOne')} help={t('netBridgeMng.emptyStays')} error={fault}>
          <Input value={password} onChangeText={(text) => setPassword(text.trim())} secureTextEntry maxLength={64} />
        </Field>
      </Card>
    </Screen>
  );
}
