import { type ReactNode, useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import type { Drawing } from '#/components/picture/drawing';
import { Picture } from '#/components/picture/Picture';
import { Card } from '#/components/screen/Card';
import { Screen } from '#/components/screen/Screen';
import { Tabs } from '#/components/screen/Tabs';
import { type } from '#/components/theme';
import { I18n } from '#/core/text/I18n';

type Advice = { picture: Drawing; title: string; text: string };

const bridge = { icon: 'bridge' } as const;

/**
 * Returns pictures and texts that tell the user how to prepare his devices: power and cables, then their Wi-Fi if he
 * has to join it (`needsWifi`). Wireless bridges have their own.
 */
const adviceFor = (isBridge: boolean, needsWifi: boolean): Advice[] => {
  const t = I18n.t;
  if (isBridge) {
    return [
      {
        picture: { kind: 'one', icon: 'bridge', mark: { icon: 'flash', tone: 'success' } },
        title: t('createNet3.powerBridges'),
        text: t('createNet3.powerBridgesText'),
      },
      {
        picture: { kind: 'chain', nodes: [bridge, bridge], links: 'radio' },
        title: t('createNet3.bridgesClose'),
        text: t('createNet3.bridgesCloseText'),
      },
    ];
  }
  const power: Advice = {
    picture: { kind: 'chain', nodes: [{ icon: 'router-network' }, { icon: 'access-point' }], links: 'cable' },
    title: t('createNet3.powerDevices'),
    text: t('createNet3.powerDevicesText'),
  };
  const wifi: Advice = {
    picture: { kind: 'wifi', name: '@Tolvar-mXXXX' },
    title: t('createNet3.wifiComes'),
    text: t('createNet3.wifiComesText'),
  };
  return needsWifi ? [power, wifi] : [power];
};

type Props = {
  title: string;
  onReady: (isBridge: boolean) => void;
  /** The phone has to join the devices' Wi-Fi. */
  needsWifi?: boolean;
  /** Above the advice. */
  children?: ReactNode;
};

/**
 * Lets the user choose between a Wi-Fi project and one of wireless bridges, and explains how to prepare the devices.
 * `onReady` runs when he says that they are ready.
 */
export function Preparation({ title, onReady, needsWifi = true, children }: Props) {
  const t = I18n.t;
  const [kind, setKind] = useState(0);
  const isBridge = kind === 1;
  useHeader({ title });
  return (
    <Screen
      top={
        <Tabs
          tabs={[
            { value: 0, label: t('createNet2.WLANProj') },
            { value: 1, label: t('createNet2.netBridgeProj') },
          ]}
          value={kind}
          onChange={setKind}
        />
      }
      foot={
        <Button type="primary" onPress={() => onReady(isBridge)}>
          {t('createNet3.devicesReady')}
        </Button>
      }
    >
      {children}
      {adviceFor(isBridge, needsWifi).map(({ picture, title, text }) => (
        <Card key={title} style={styles.card}>
          <Picture source={picture} style={styles.picture} />
          <Text role="heading" style={[type.name, styles.centred]}>
            {title}
          </Text>
          <Text style={[type.text, styles.centred]}>{text}</Text>
        </Card>
      ))}
    </Screen>
  );
}

const styles = StyleSheet.create({
  card: { alignItems: 'center' },
  picture: { width: 200 },
  centred: { textAlign: 'center' },
});
