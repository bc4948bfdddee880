/*
 * Shows a card with numbered steps, joined by pairs of dots, and for cloud printing a link below
 * them that opens the search for supported printers. The step texts serve as keys, so they have to
 * differ within a programme.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Press } from '#/components/kit/Press';
import { Card } from '#/components/screen/Card';
import { space, tones, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { sceneProgramKeyList } from '#/model/scene/sceneTables';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

/**
 * Missing, null and empty `steps` count as the same. `network` is only handed on to the printer
 * search.
 */
type Props = { network: NetworkRecord; program: { key: string }; steps?: string[] | null };

/**
 * Lists the steps in which the user can set up a programme, such as television or cloud printing. For printing, a link
 * leads to the supported printers.
 */
export function HowTo({ network, program, steps }: Props) {
  const t = I18n.t;
  const isPrinting = program.key === sceneProgramKeyList.cloudPrint.key;
  // Printing gets its card even without steps, because the link is useful alone; the note above
  // the steps is then left out.
  if (!steps?.length && !isPrinting) return null;
  return (
    <Card title={t('NetSceneSmart.configTurial')}>
      {steps?.length ? <Text style={type.note}>{t('NetSceneSmart.configStep')}</Text> : null}
      <View>
        {steps?.map((step, index) => (
          <View key={step}>
            {index ? (
              <View style={styles.between}>
                <View style={styles.dot} />
                <View style={styles.dot} />
              </View>
            ) : null}
            <View style={styles.step}>
              <View style={styles.number}>
                <Text style={styles.figure}>{index + 1}</Text>
              </View>
              <Text style={[type.text, styles.text]}>{step}</Text>
            </View>
          </View>
        ))}
      </View>
      {isPrinting ? (
        <Press role="link" reach={12} onPress={() => navigate('SearchPrintSupport', { network })}>
          <Text style={styles.link}>{t('ConfigCloudPrinter.searchTypeSuggest')}</Text>
        </Press>
      ) : null}
    </Card>
  );
}

/**
 * The circle around a number and the column of dots share this width, which keeps them in line.
 */
const SIZE = 24;

/**
 * Half of `SIZE` as the radius, 12, makes the number's square a circle. In `between`, a dot 3 wide
 * is centred in 24, with 10.5 on either side, so it sits under the middle of the number.
 */
const styles = StyleSheet.create({
  step: { flexDirection: 'row', alignItems: 'center', gap: space.m },
  number: {
    width: SIZE,
    height: SIZE,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: SIZE / 2,
    backgroundColor: tones.primary.ground,
  },
  figure: { ...type.note, color: tones.primary.text, fontWeight: '600' },
  text: { flex: 1 },
  between: { width: SIZE, alignItems: 'center', gap: 3, paddingVertical: 4 },
  dot: { width: 3, height: 3, borderRadius: 1.5, backgroundColor: Colors.text3 },
  link: { ...type.label, color: Colors.primary5 },
});
