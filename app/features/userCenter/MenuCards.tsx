import { Text } from 'react-native';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import type { UserCenterMenuEntry } from './menu';
import { isOpen } from './menuActions';

type Props = { menus: UserCenterMenuEntry[][]; onPress: (entry: UserCenterMenuEntry) => void };

/** The menus, one below the other. What this version lacks says so before it is pressed. */
export const MenuCards = ({ menus, onPress }: Props) =>
  menus.map((entries) => (
    <Rows key={entries[0]?.key}>
      {entries.map((entry) => {
        const open = isOpen(entry);
        return (
          <Row
            key={entry.key}
            title={entry.name}
            icon={entry.icon_name}
            iconColor={open ? entry.icon_color : Colors.text3}
            value={open ? undefined : <Text style={type.note}>{I18n.t('userCenterIntl.soon')}</Text>}
            arrow={open}
            onPress={() => onPress(entry)}
          />
        );
      })}
    </Rows>
  ));
