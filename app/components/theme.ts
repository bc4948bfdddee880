import { Platform, StyleSheet, type TextStyle, type ViewStyle } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';

/**
 * The height of a line. Burmese letters need more, or they are cut off. An iPhone leaves out a text's last line if
 * rounding has made its box slightly too low; a hundredth less prevents that.
 */
export const lineOf = (height: number): number =>
  (I18n.locale.startsWith('my') ? Math.ceil(height * 1.27) : height) - (Platform.OS === 'ios' ? 0.01 : 0);

/**
 * Each style needs a weight: otherwise Android's setting "Bold text" widens the letters after measuring them, and cuts
 * off the end of a line.
 */
const text = (fontSize: number, lineHeight: number, color: string, fontWeight: TextStyle['fontWeight'] = '400') =>
  ({
    fontSize,
    /** A getter, because the language isn't known yet when this module loads. */
    get lineHeight() {
      return lineOf(lineHeight);
    },
    color,
    fontWeight,
  }) satisfies TextStyle;

/** The text styles of the application. Only their colour may be changed. */
export const type = {
  /** Notes, help under a field, second lines. */
  note: text(12, 16, Colors.text2),
  text: text(14, 20, Colors.text1),
  /** A name in running text, and the label above a field. */
  label: text(14, 20, Colors.text1, '600'),
  /** Rows and inputs. */
  row: text(16, 22, Colors.text1),
  /** Names, titles of cards, buttons. */
  name: text(16, 22, Colors.text1, '600'),
  header: text(16, 22, Colors.text0, '700'),
  title: text(20, 26, Colors.text0, '700'),
  /** One large figure on a card. */
  figure: text(28, 34, Colors.text0, '700'),
};

/** A text's width in letters. A Chinese character counts as two. */
export const lettersOf = (text: string) => [...text].reduce((sum, letter) => sum + (letter > '\u2E80' ? 2 : 1), 0);

export const space = { xs: 4, s: 8, m: 12, l: 16, xl: 24, xxl: 32 } as const;

export const radius = { badge: 8, tile: 12, input: 12, card: 14, dialog: 18, full: 999 } as const;

export const size = { header: 52, row: 52, button: 44, input: 48, touch: 44, icon: 24 } as const;

export const shadow = {
  card: { boxShadow: '0 1px 3px rgba(15, 23, 40, 0.05)' },
  /** For what floats over the page: a dialog, a menu, a toast. */
  raised: { boxShadow: '0 8px 28px rgba(15, 23, 40, 0.18)' },
  /** Only for the one floating button of a screen. */
  floating: { boxShadow: '0 6px 16px rgba(31, 98, 224, 0.32)' },
} satisfies Record<string, ViewStyle>;

export const hairline: ViewStyle = { borderColor: Colors.line2, borderTopWidth: StyleSheet.hairlineWidth };

export type Tone = 'neutral' | 'primary' | 'success' | 'warning' | 'danger';

/**
 * The colours of a state: its words and the ground under them. The words are a shade darker than the palette, for
 * sunlight.
 */
export const tones: Record<Tone, { text: string; ground: string }> = {
  neutral: { text: Colors.text2, ground: Colors.line4 },
  primary: { text: Colors.primary5, ground: Colors.primary1 },
  success: { text: '#147D47', ground: Colors.success10 },
  warning: { text: '#A75806', ground: Colors.warning10 },
  danger: { text: '#C92E36', ground: Colors.danger10 },
};

/** The colour of a placeholder. */
export const hintColor = '#667085';

/** Dims a control that is disabled. */
export const unusable: ViewStyle = { opacity: 0.6 };

/** The border of inputs: the lightest that still has enough contrast. */
export const outlineColor = '#8A94A6';

/** The box around an input or a choice in a form. */
export const fieldBox: ViewStyle = {
  flexDirection: 'row',
  alignItems: 'center',
  gap: space.s,
  minHeight: size.input,
  paddingHorizontal: 14,
  borderWidth: 1,
  borderColor: outlineColor,
  borderRadius: radius.input,
  backgroundColor: Colors.bg3,
};

/** For a dialog whose content has a background of its own. */
export const bareDialog: ViewStyle = {
  width: 'auto',
  alignItems: 'center',
  backgroundColor: 'transparent',
  boxShadow: 'none',
};

/** The ring that a browser draws around the control with the keyboard focus. */
export const focusRing: ViewStyle = { outlineColor: Colors.primary5, outlineOffset: 2 };

/** For a control that shows its focus in another way than by the browser's ring. */
export const noOutline: ViewStyle = { outlineStyle: 'solid', outlineWidth: 0 };

/** Covers the parent. */
export const fill: ViewStyle = { position: 'absolute', top: 0, right: 0, bottom: 0, left: 0 };
