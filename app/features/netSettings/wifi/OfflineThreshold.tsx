/*
 * Edits one threshold per band on top of the stored ones. The read supplies the stored values,
 * `newThresholds` lays the user's unsaved changes over them, and saving hands over only those
 * changes before the screen closes. A threshold of 0 stands for "off" throughout: the switch
 * writes it, and the slider shows only for other values.
 */
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Slider } from '#/components/kit/Slider';
import { lookOnlyNote } from '#/components/network/lookOnlyNote';
import { Reading } from '#/components/screen/Reading';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { SwitchRow } from '#/components/screen/SwitchRow';
import { useWayBack } from '#/components/screen/useWayBack';
import { space, type } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import { Colors } from '#/core/constants/Colors';
import { toast } from '#/core/helpers/toast';
import { back, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import { useRead } from '#/core/useRead';
import { readRadios, saveThresholds, thresholdOf } from './thresholds';

/**
 * The bands appear in this order. `radioId` is both the key in `newThresholds` and what
 * `thresholdOf` looks up; `band` is just text for the title.
 */
const bands = [
  { radioId: 1, band: '2.4G' },
  { radioId: 2, band: '5G' },
];
/**
 * Set whenever a band is switched on. The middle mark above the slider spells out the same number
 * as text, so change both together.
 */
const RECOMMENDED_DBM = -75;

const words = (key: string, params?: object) => I18n.t(`offlineThreshold.${key}`, params);

/**
 * Lets the user set the signal strength below which clients are disconnected, so that they find a nearer access point.
 * Each band has its own.
 */
export default function OfflineThreshold({ route }: ScreenProps<'OfflineThreshold'>) {
  const { network } = route.params;
  const query = useRead(['radioTemplate', network.lnid], () => readRadios(network));
  // Holds only the bands that the user has touched, by `radioId`. A missing entry means "as
  // stored", which is different from 0.
  const [newThresholds, setNewThresholds] = useState<Record<number, number>>({});
  const save = useWrite(
    () => saveThresholds(network, newThresholds),
    ['radioTemplate', network.lnid],
    () => {
      toast.success(I18n.t('netInfo.saved'));
      back(route);
    },
  );
  const lookOnly = lookOnlyNote(network);
  // Counts entries and doesn't compare values: moving a slider from -80 to -70 and back still
  // counts as a change.
  const isChanged = !!Object.keys(newThresholds).length;
  // The flag is on only while there are changes that the user can still save. A look-only network
  // or a save under way turns it off.
  useHeader({
    title: words('title'),
    subtitle: network.networkName,
    onBack: useWayBack(route, isChanged && !lookOnly && !save.isBusy),
  });
  return (
    <Screen
      isLocked={save.isBusy}
      isReadOnly={!!lookOnly}
      foot={
        lookOnly ?? (
          <Button type="primary" loading={save.isBusy} disabled={!query.data || !isChanged} onPress={save.run}>
            {I18n.t('common.save')}
          </Button>
        )
      }
    >
      <Text style={type.note}>{words('explanation')}</Text>
      <Reading query={query}>
        {({ radios }) =>
          bands.map(({ radioId, band }) => {
            const name = words('band', { band });
            // Needs `??`, not `||`: if a band stored at -80 is switched off, the new 0 must win.
            // With `||`, the switch would jump back to on.
            const threshold = newThresholds[radioId] ?? thresholdOf(radios, radioId);
            // Builds on the current state, so a change to one band keeps that of the other.
            // Switching a band off and on again gives -75, not its earlier value.
            const change = (dBm: number) => setNewThresholds((current) => ({ ...current, [radioId]: dBm }));
            return (
              <Rows key={radioId}>
                <SwitchRow title={name} value={threshold !== 0} onChange={(on) => change(on ? RECOMMENDED_DBM : 0)} />
                {threshold ? <Threshold name={name} value={threshold} onChange={change} /> : null}
              </Rows>
            );
          })
        }
      </Reading>
    </Screen>
  );
}

/**
 * `value` is in dBm and never 0, as the parent leaves the slider out then. The slider itself runs
 * from 1 to 50, so 100 is added on the way in and taken off on the way out: -99 is position 1, -75
 * is 25 and -50 is 50. A 0 would land at 100, past the end.
 */
type ThresholdProps = { name: string; value: number; onChange: (dBm: number) => void };

/** Shows a slider for the signal strength below which clients are disconnected, from -99 to -50 dBm. */
const Threshold = ({ name, value, onChange }: ThresholdProps) => (
  <View>
    <Row title={words('threshold')} value={`${value}dBm`} />
    <View style={styles.scale}>
      <View style={styles.marks}>
        {['-99dBm', words('recommended', { value: '-75dBm' }), '-50dBm'].map((mark) => (
          <View key={mark} style={styles.mark}>
            <Text style={type.note}>{mark}</Text>
            <View style={styles.dot} />
          </View>
        ))}
      </View>
      <Slider
        min={1}
        max={50}
        value={value + 100}
        onChange={(position) => onChange(position - 100)}
        accessibilityLabel={labelled(name, words('threshold'))}
      />
    </View>
  </View>
);

/**
 * Spreading the three marks evenly puts the recommended one at the centre, which fits position 25
 * of 50.
 */
const styles = StyleSheet.create({
  scale: { paddingHorizontal: space.l, paddingBottom: space.l, gap: space.s },
  marks: { flexDirection: 'row', justifyContent: 'space-between' },
  mark: { alignItems: 'center', gap: space.xs },
  dot: { width: 6, height: 6, borderRadius: 3, backgroundColor: Colors.primary5 },
});
