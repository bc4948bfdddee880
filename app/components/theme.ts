import { StyleSheet, type TextStyle, type ViewStyle } from 'react-native';
import { Colors } from '#/core/constants/Colors';

const text = (fontSize: number, lineHeight: number, color: string, fontWeight?: TextStyle['fontWeight']) =>
  ({ fontSize, lineHeight, color, ...(fontWeight && { fontWeight }) }) satisfies TextStyle;

/** Every text of the application is one of these, with at most another colour. */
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

/** What says a state. The words are a shade darker than the palette, to be read in the sun on their own ground. */
export const tones: Record<Tone, { text: string; ground: string }> = {
  neutral: { text: Colors.text2, ground: Colors.line4 },
  primary: { text: Colors.primary5, ground: Colors.primary1 },
  success: { text: '#147D47', ground: Colors.success10 },
  warning: { text: '#A75806', ground: Colors.warning10 },
  danger: { text: '#C92E36', ground: Colors.danger10 },
};

/** What an empty field asks for. */
export const hintColor = '#667085';

/** What cannot be used now. */
export const unusable: ViewStyle = { opacity: 0.6 };

/** Around what can be filled in: as light as an outline may be that everyone is to see. */
export const outlineColor = '#8A94A6';

/** The box around what is typed or chosen in a form. */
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

/** For a dialog whose content brings its own ground. */
export const bareDialog: ViewStyle = {
  width: 'auto',
  alignItems: 'center',
  backgroundColor: 'transparent',
  boxShadow: 'none',
};

/** The ring that a browser draws around what the keyboard has reached; a phone draws none. */
export const focusRing: ViewStyle = { outlineColor: Colors.primary5, outlineOffset: 2 };

/** For what shows in its own way that it is in use. */
export const noOutline: ViewStyle = { outlineStyle: 'solid', outlineWidth: 0 };

/** Over the whole of what it stands in. */
export const fill: ViewStyle = { position: 'absolute', top: 0, right: 0, bottom: 0, left: 0 };
