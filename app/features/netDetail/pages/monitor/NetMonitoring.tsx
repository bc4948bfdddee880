import { useRef, useState } from 'react';
import { StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Screen } from '#/components/screen/Screen';
import { radius, shadow, space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import type { ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { sumCounts } from '#/model/topology/typeCounts';
import type { Focus, OnFocus } from './focus';
import { MonitorDeviceInfo } from './MonitorDeviceInfo';
import { MonitorStaExperience } from './MonitorStaExperience';

type Shown = { kind: Parameters<OnFocus>[0]; focus: Focus; left: number; top: number };

const LABEL = 160;
const GAP = 12;

/** The network's devices, and how its clients fare. */
export default function NetMonitoring({ route }: ScreenProps<'NetMonitoring'>) {
  const { network } = route.params;
  useHeader({ title: I18n.t('toolkit.netMonitoring'), subtitle: network.networkName });
  const { width } = useWindowDimensions();
  const page = useRef<View>(null);
  const [shown, setShown] = useState<Shown>();
  const { onlineCount, totalCount } = sumCounts(network.layers ?? []);

  const onFocus: OnFocus = (kind, focus, chart) => {
    if (!focus || !chart || !page.current) return setShown(undefined);
    chart.measureLayout(page.current, (x, y) => setShown({ kind, focus, left: x + focus.x, top: y + focus.y }));
  };
  const focusOf = (kind: Shown['kind']) => (shown?.kind === kind ? shown.focus : undefined);
  // Beside the finger, on the side that has room.
  const side = shown && (shown.left > width / 2 ? { left: shown.left - LABEL - GAP } : { left: shown.left + GAP });
  return (
    <Screen style={styles.page}>
      <View ref={page} collapsable={false} style={styles.cards}>
        <MonitorDeviceInfo
          data={{ jsonBuildDevCount: { onlineDevCount: onlineCount, totalDevCount: totalCount } }}
          focusData={focusOf('deviceInfo')}
          onFocus={onFocus}
        />
        <MonitorStaExperience network={network} focusData={focusOf('staExperience')} onFocus={onFocus} />
        {shown ? (
          <View pointerEvents="none" style={[styles.label, side, { top: shown.top }]}>
            {shown.focus.labelElement ?? <Text style={type.note}>{shown.focus.label}</Text>}
          </View>
        ) : null}
      </View>
    </Screen>
  );
}

const styles = StyleSheet.create({
  page: { paddingHorizontal: space.m },
  cards: { gap: space.m },
  label: {
    position: 'absolute',
    width: LABEL,
    padding: space.s,
    borderRadius: radius.input,
    backgroundColor: Colors.bg3,
    ...shadow.card,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: Colors.line1,
  },
});
