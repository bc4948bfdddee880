/*
 * Draws the kinds of place as a row of cards that act as one radio group. It keeps no state of its
 * own: the parent passes the chosen scene in as `value`, a press reports the card's scene through
 * `onChange`, and the mark moves only when the parent passes the new value back.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Iconfont, type IconName } from '#/components/icon/Iconfont';
import { Press } from '#/components/kit/Press';
import { outlineColor, radius, space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';

/**
 * `text` holds translation keys, not texts, so they are translated anew at each rendering.
 */
const scenes: { scene: string; text: string; icon: IconName }[] = [
  { scene: 'HOTEL', text: 'OptimizeIntl.scenes.hotel', icon: 'bed' },
  { scene: 'OFFICE', text: 'OptimizeIntl.scenes.office', icon: 'office-building' },
  { scene: 'COMMON', text: 'OptimizeIntl.scenes.common', icon: 'home' },
];

/** The cloud knows more kinds of places. They get the common parameters. */
export const sceneToSend = (scene: string): string => (/^(HOTEL|OFFICE)$/.test(scene) ? scene : 'COMMON');

/**
 * Without `value`, or with one that is not in `scenes`, no card is marked.
 */
type Props = { value?: string; onChange: (scene: string) => void };

/** Lets the user choose the kind of place (hotel, office or other), which decides the settings of the radios. */
export const SceneChoice = ({ value, onChange }: Props) => (
  <View role="radiogroup" aria-label={I18n.t('OptimizeIntl.chooseScene')} style={styles.scenes}>
    {scenes.map(({ scene, text, icon }) => {
      const isChosen = scene === value;
      return (
        <Press
          key={scene}
          role="radio"
          aria-checked={isChosen}
          onPress={() => onChange(scene)}
          style={[styles.scene, isChosen && styles.chosen]}
        >
          <Iconfont name={icon} size={32} color={isChosen ? Colors.primary5 : Colors.text2} />
          <Text style={[type.label, isChosen && styles.chosenName]}>{I18n.t(text)}</Text>
        </Press>
      );
    })}
  </View>
);

/**
 * Three cards of 40% need 120% of the width, so the third wraps and `flexGrow` stretches it over
 * its row.
 */
const styles = StyleSheet.create({
  scenes: { flexDirection: 'row', flexWrap: 'wrap', gap: space.m },
  scene: {
    flexGrow: 1,
    flexBasis: '40%',
    alignItems: 'center',
    gap: space.s,
    paddingVertical: space.l,
    borderWidth: 1,
    borderColor: outlineColor,
    borderRadius: radius.input,
  },
  chosen: { borderColor: Colors.primary5, backgroundColor: Colors.primary1 },
  chosenName: { color: Colors.primary5 },
});
