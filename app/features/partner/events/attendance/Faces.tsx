import { StyleSheet, View } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { Press } from '#/components/kit/Press';
import { size } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';

const faces = ['emoticon-frown', 'emoticon-sad', 'emoticon-neutral', 'emoticon-happy', 'emoticon-excited'] as const;

type Props = { label: string; value: number; onChange: (score: number) => void };

/** Five faces, from sad to happy, with which the user gives a score from 1 to 5. `value` 0: none yet. */
export const Faces = ({ label, value, onChange }: Props) => (
  <View role="radiogroup" aria-label={label} style={styles.row}>
    {faces.map((name, index) => (
      <Press
        key={name}
        role="radio"
        aria-checked={value === index + 1}
        aria-label={I18n.t('Workshop.scoreOf', { score: index + 1, most: faces.length })}
        onPress={() => onChange(index + 1)}
        style={styles.face}
      >
        <Iconfont name={name} size={36} color={value === index + 1 ? Colors.primary5 : Colors.text3} />
      </Press>
    ))}
  </View>
);

const styles = StyleSheet.create({
  row: { flexDirection: 'row', justifyContent: 'space-between' },
  face: { width: size.touch, height: size.touch, alignItems: 'center', justifyContent: 'center' },
});
