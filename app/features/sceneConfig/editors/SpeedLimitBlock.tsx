import { StyleSheet, View } from 'react-native';
import { Rows } from '#/components/screen/Rows';
import { SwitchRow } from '#/components/screen/SwitchRow';
import { space } from '#/components/theme';
import { I18n } from '#/core/text/I18n';
import { RateFields, type Rates } from './RateFields';

type Limit = Rates & { open: boolean };

type Props = {
  /** Without `upText` and `downText`, the speeds are called upload and download. */
  initState: Limit & { title: string; upText?: string; downText?: string };
  /** "protectFlow": the speeds are guaranteed, not limited. */
  openModalType?: string;
  onStateChange: (limit: Limit) => void;
};

/**
 * Shows a switch for a speed limit and, while it is on, fields for both speeds. With `openModalType` "protectFlow", the
 * note says that the speeds are guaranteed instead.
 */
export function SpeedLimitBlock({ initState, openModalType, onStateChange }: Props) {
  const { open, title, upText, downText, downSpeed, upSpeed } = initState;
  const note = openModalType === 'protectFlow' ? 'pageFlowCtrl.protectNote' : 'pageFlowCtrl.limitNote';
  return (
    <Rows note={open ? I18n.t(note) : undefined}>
      <SwitchRow title={title} value={open} onChange={(isOn) => onStateChange({ open: isOn, downSpeed, upSpeed })} />
      {open ? (
        <View style={styles.speeds}>
          <RateFields
            {...{ downSpeed, upSpeed, downText, upText }}
            onChange={(rates) => onStateChange({ open, ...rates })}
          />
        </View>
      ) : null}
    </Rows>
  );
}

const styles = StyleSheet.create({ speeds: { paddingHorizontal: space.l, paddingBottom: space.l } });
