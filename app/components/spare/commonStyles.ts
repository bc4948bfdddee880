import { StyleSheet, type ViewStyle } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { Constant } from '#/core/constants/Constant';
import { isIphoneXLater } from '#/platform/phone';

const footer: ViewStyle = {
  left: 0,
  right: 0,
  bottom: 0,
  flexDirection: 'row',
  alignItems: 'center',
  justifyContent: 'center',
  borderColor: Colors.line2,
};

export const commonStyles = {
  /** A bordered box with a soft shadow. */
  bordershadow: {
    boxShadow: '2px 2px 10px rgba(235, 235, 235, 0.2)',
    borderRadius: 5,
    borderWidth: 1,
    borderColor: '#ececec',
  } satisfies ViewStyle,
  /** The bar at the foot of a form, around its main button. */
  get bottomBtnWrap(): ViewStyle {
    if (Constant.isHomeApp()) {
      return { ...footer, backgroundColor: `${Colors.bg3}00`, paddingVertical: 24, borderTopWidth: 0 };
    }
    return {
      ...footer,
      backgroundColor: Colors.bg3,
      paddingVertical: isIphoneXLater() ? 16 : 8,
      borderTopWidth: StyleSheet.hairlineWidth,
    };
  },
};
