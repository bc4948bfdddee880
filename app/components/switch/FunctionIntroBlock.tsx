import { StyleSheet, Text, View } from 'react-native';
import type { Drawing } from '#/components/picture/drawing';
import { Picture } from '#/components/picture/Picture';
import { space, type } from '#/components/theme';

type Props = {
  extendText?: { title?: string; valueArr?: string[] | null };
  sourceImg?: Drawing | null;
};

/** Explains at the head of a network switch's settings what they do, in a few lines and perhaps with a picture. */
export function FunctionIntroBlock({ extendText = {}, sourceImg }: Props) {
  const { title, valueArr } = extendText;
  return (
    <View style={styles.block}>
      {title ? <Text style={type.label}>{title}</Text> : null}
      {valueArr?.map((line, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: lines never change their places
        <Text key={`text${index}`} style={type.note}>
          {line}
        </Text>
      ))}
      {sourceImg ? (
        <View style={styles.picture}>
          <Picture source={sourceImg} />
        </View>
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  block: { gap: space.xs },
  picture: { alignSelf: 'center', width: '100%', maxWidth: 360, marginTop: space.s },
});
