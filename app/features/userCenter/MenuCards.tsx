import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import type { UserCenterMenuEntry } from './menu';

type Props = { menus: UserCenterMenuEntry[][]; onPress: (entry: UserCenterMenuEntry) => void };

export const MenuCards = ({ menus, onPress }: Props) =>
  menus.map((entries) => (
    <Rows key={entries[0]?.key}>
      {entries.map((entry) => (
        <Row
          key={entry.key}
          title={entry.name}
          icon={entry.icon_name}
          iconColor={entry.icon_color}
          arrow
          onPress={() => onPress(entry)}
        />
      ))}
    </Rows>
  ));
