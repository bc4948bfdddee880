import type { ReactNode } from 'react';
import { StyleSheet, Text, type TextStyle, View, type ViewStyle } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { glyphs } from '../icon/glyphs';
import { Iconfont } from '../icon/Iconfont';
import { outlines } from '../icon/outlines';
import { Press } from '../kit/Press';
import { size, space, type } from '../theme';

export type StackEntry = {
  /** A glyph, a text, or an element of the screen's own. */
  name: ReactNode;
  type?: 'pic' | 'icon' | 'pic&char' | 'title' | 'customize';
  charName?: string;
  callBack?: () => void;
  textStyle?: TextStyle;
  wrapStyle?: ViewStyle;
  iconColor?: string;
};

/** What the usual glyphs of a header say to a screen reader. */
const glyphLabels: Record<string, string | undefined> = {
  zuoxiang: 'common.back',
  cuowu: 'components.close',
  guanbi: 'components.close',
  fangdajing: 'Common.search',
  jia: 'components.add',
  zengjia: 'components.add',
  tainjia_new: 'components.add',
  bianji: 'components.edit',
  shanchu: 'components.remove',
  shanchu1: 'components.remove',
  shuaxin: 'components.refresh',
  shezhi: 'components.settings',
  share: 'components.share',
  gongxiang_new: 'components.share',
  hengdian: 'components.more',
  shudian: 'components.more',
  yiwen: 'components.help',
  yiwenshuoming: 'components.help',
};

const isGlyph = (name: unknown): name is string =>
  typeof name === 'string' && (Object.hasOwn(glyphs, name) || Object.hasOwn(outlines, name));

/**
 * A button of the header with an icon, a text or both, or the screen's own element. Without a `type`, `name` is the
 * name of an icon if there is such an icon, and otherwise the text.
 */
function Entry({ name, type: kind, charName, callBack, textStyle, wrapStyle, iconColor = Colors.text0 }: StackEntry) {
  if (kind === 'customize') return name;
  const glyphLabel = glyphLabels[String(name)];
  const hasIcon = kind ? kind !== 'title' : isGlyph(name);
  const textBesideIcon = kind === 'pic&char' ? charName : undefined;
  const text = hasIcon ? textBesideIcon : name;
  return (
    <Press
      onPress={callBack}
      aria-label={charName ?? (glyphLabel ? I18n.t(glyphLabel) : String(name))}
      style={[styles.entry, wrapStyle]}
    >
      {hasIcon ? <Iconfont name={String(name)} color={iconColor} /> : null}
      {text ? <Text style={[styles.text, textStyle]}>{text}</Text> : null}
    </Press>
  );
}

/** Draws a list of entries as a row of buttons. */
export const stackEntries = (list?: (StackEntry | null | undefined)[] | null) =>
  list ? (
    <View style={styles.row}>
      {/* biome-ignore lint/suspicious/noArrayIndexKey: elements of a screen's own have no other name */}
      {list.map((entry, index) => (entry?.name ? <Entry key={index} {...entry} /> : null))}
    </View>
  ) : undefined;

const styles = StyleSheet.create({
  row: { flexDirection: 'row' },
  entry: {
    minWidth: size.touch,
    height: size.touch,
    flexDirection: 'row',
    gap: space.xs,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: space.xs,
  },
  text: { ...type.text, color: Colors.text2 },
});
