import { StyleSheet, Text } from 'react-native';
import { useSelector } from 'react-redux';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { SwitchRow } from '#/components/screen/SwitchRow';
import { type } from '#/components/theme';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import type { StoreState } from '#/core/store/types';
import { I18n } from '#/core/text/I18n';
import type { ToolMenuEntry } from './toolMenu';

type Props = {
  title: string;
  tools: ToolMenuEntry[];
  /** Why the tool doesn't run here. */
  reasonFor: (tool: ToolMenuEntry) => string | undefined;
  /** Whether the tool can't run now. A press says why. */
  isPale: (tool: ToolMenuEntry) => boolean;
  onPress: (tool: ToolMenuEntry) => void;
};

/**
 * Lists the tools that change the drawing of the network. The user turns the drawing of cameras on and off here; the
 * other tools start at a press.
 */
export function TopologyTools({ title, tools, reasonFor, isPale, onPress }: Props) {
  const showsCameras = useSelector(({ app }: StoreState) => app.ipcSwtichStatus === true);
  return (
    <Rows
      head={
        <Text role="heading" style={type.header}>
          {title}
        </Text>
      }
    >
      {tools.map((tool) => {
        const { key, name, icon_name } = tool;
        const note = reasonFor(tool);
        const row = { title: name, icon: icon_name, note };
        return key === 'toggleIpc' && !note ? (
          <SwitchRow
            {...row}
            key={key}
            note={I18n.t('toolkit.toggleIpcTip')}
            value={showsCameras}
            onChange={(value) => store.dispatch(appActions.setIpcSwtichStatus(value))}
          />
        ) : (
          <Row {...row} key={key} lineStyle={isPale(tool) && styles.pale} onPress={() => onPress(tool)} />
        );
      })}
    </Rows>
  );
}

const styles = StyleSheet.create({ pale: { opacity: 0.65 } });
