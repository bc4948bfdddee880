/*
 * Shows an outcome on a card, as a large icon beside a heading and an optional note. `isGood`
 * chooses just the icon and its colour, so `text` has to state the outcome itself.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { Card } from '#/components/screen/Card';
import { space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';

/**
 * An empty `note` is left out just like a missing one.
 */
type Props = { isGood: boolean; text: string; note?: string };

/** First of all whether it went well. */
export const Verdict = ({ isGood, text, note }: Props) => (
  <Card>
    <View role="status" style={styles.line}>
      <Iconfont
        name={isGood ? 'chenggong' : 'alert-circle'}
        size={40}
        color={isGood ? Colors.success5 : Colors.warning5}
      />
      <View style={styles.words}>
        <Text role="heading" style={type.title}>
          {text}
        </Text>
        {note ? <Text style={type.text}>{note}</Text> : null}
      </View>
    </View>
  </Card>
);

/**
 * `flex: 1` confines the words to the width beside the icon, so long texts wrap.
 */
const styles = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'center', gap: space.m },
  words: { flex: 1, gap: 2 },
});
