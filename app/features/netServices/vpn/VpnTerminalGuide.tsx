/*
 * Shows one card with three numbered steps and a drawing of the way from the user's device through
 * the VPN to the office. The selected system is the screen's own state: it picks the card's title,
 * the first node of the drawing and the texts of the steps. The button captures the view behind
 * the `guide` ref, so the picture shows the system that is selected at that moment.
 */
import { useRef, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import type { Drawing, PictureNode } from '#/components/picture/drawing';
import { Picture } from '#/components/picture/Picture';
import { Card } from '#/components/screen/Card';
import { Screen } from '#/components/screen/Screen';
import { Segments } from '#/components/screen/Segments';
import { space, type } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import { Colors } from '#/core/constants/Colors';
import { toast } from '#/core/helpers/toast';
import { I18n } from '#/core/text/I18n';
import { captureView } from '#/platform/screenshot';
import { saveDrawn } from '../saveDrawn';

const computer: PictureNode = { icon: 'pc_new', label: 'picture.computer' };
const phone: PictureNode = { icon: 'phone01', label: 'picture.phone' };

/**
 * Each name is at once a segment's label, a member of the type `System` and a part of the text
 * keys. For 'Mac', step 2 is read from `vpnConfig.stepMac2`, so a new system needs three texts of
 * its own.
 */
const systems = ['Windows', 'Mac', 'iPhone', 'Android'] as const;
type System = (typeof systems)[number];

/**
 * As a `Record` over `System`, this fails to compile if a system is added without a node.
 */
const clients: Record<System, PictureNode> = { Windows: computer, Mac: computer, iPhone: phone, Android: phone };

const pictureOf = (system: System): Drawing => ({
  kind: 'chain',
  links: 'radio',
  nodes: [clients[system], { icon: 'vpn', label: 'VPN' }, { icon: 'office', label: 'picture.office' }],
});

/**
 * Explains step by step how to connect a computer or phone to the VPN, for the system that the user selects. He can
 * save the guide as a picture.
 */
export default function VpnTerminalGuide() {
  const t = I18n.t;
  useHeader({ title: t('vpnConfig.terminalGuideTitle') });
  const [system, setSystem] = useState<System>('Windows');
  // `collapsable={false}` belongs to this ref: without it, React Native may flatten the view away
  // on Android and leave nothing native to capture.
  const guide = useRef<View>(null);
  // The toast appears only if `saveDrawn` resolves to something truthy, so a save that ends
  // without a picture stays silent.
  const saving = useWrite(
    () => saveDrawn('vpnTerminalGuide.png', () => captureView(guide)),
    [],
    (isSaved) => isSaved && toast.success(t('vpnConfig.pictureSaved')),
  );
  return (
    <Screen
      top={
        <View style={styles.systems}>
          <Segments
            options={systems.map((otherSystem) => ({ value: otherSystem, label: otherSystem }))}
            value={system}
            onChange={setSystem}
          />
        </View>
      }
      foot={
        <Button type="primary" loading={saving.isBusy} onPress={() => saving.run()}>
          {t('vpnConfig.savePicture')}
        </Button>
      }
    >
      <View ref={guide} collapsable={false} style={styles.guide}>
        <Card title={t('vpnConfig.guideFor', { system })}>
          <Picture source={pictureOf(system)} />
          {[1, 2, 3].map((step) => (
            <View key={step} style={styles.step}>
              <Text style={[type.name, styles.number]}>{step}</Text>
              <Text style={[type.text, styles.text]}>{t(`vpnConfig.step${system}${step}`)}</Text>
            </View>
          ))}
          {system === 'Android' ? <Text style={type.note}>{t('vpnConfig.newAndroid')}</Text> : null}
        </Card>
      </View>
    </Screen>
  );
}

/**
 * The guide has its own background, so the picture doesn't depend on what the screen draws behind
 * it.
 */
const styles = StyleSheet.create({
  systems: { paddingVertical: space.m },
  guide: { backgroundColor: Colors.bg1 },
  step: { flexDirection: 'row', gap: space.m },
  number: { width: 16, lineHeight: 20, color: Colors.primary5 },
  text: { flex: 1 },
});
