/*
 * Turns a fixed table of light signals into rows, each with a drawn light, its name and its
 * meaning. A steady light is drawn as a filled dot and a blinking one as a dotted ring, so the
 * page itself needs no animation.
 */
import { StyleSheet, Text, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';

/**
 * The colour alone does not tell the signals apart: `Start` and `Ready` share one and differ only
 * in blinking. Each name needs two texts, such as `Faq.lightOff` and `Faq.lightOffMeans`.
 */
const lights: [name: string, color: string, blinks: boolean][] = [
  ['Off', Colors.text4, false],
  ['Start', Colors.success5, true],
  ['Ready', Colors.success5, false],
  ['NoCloud', Colors.warning5, true],
  ['Fault', Colors.danger5, false],
  ['Reset', Colors.primary5, true],
];

/** Explains what the colours of a device's light mean. */
export default function FaqDeviceDeng() {
  useHeader({ title: I18n.t('Faq.lightTitle') });
  return (
    <Screen>
      <Rows note={I18n.t('Faq.lightNote')}>
        {lights.map(([name, color, blinks]) => (
          <Row
            key={name}
            title={
              <View style={styles.light}>
                <View
                  style={[styles.dot, blinks ? [styles.blinks, { borderColor: color }] : { backgroundColor: color }]}
                />
                <Text style={type.row}>{I18n.t(`Faq.light${name}`)}</Text>
              </View>
            }
            note={I18n.t(`Faq.light${name}Means`)}
          />
        ))}
      </Rows>
    </Screen>
  );
}

/**
 * Both forms are 16 wide, as the ring's border is drawn inside that size, so the names beside them
 * line up.
 */
const styles = StyleSheet.create({
  light: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  dot: { width: 16, height: 16, borderRadius: 8 },
  blinks: { borderWidth: 3, borderStyle: 'dotted' },
});
