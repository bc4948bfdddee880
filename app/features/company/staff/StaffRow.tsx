import { StyleSheet, Text, View } from 'react-native';
import { Button } from '#/components/kit/Button';
import { IconTile } from '#/components/screen/IconTile';
import { Row } from '#/components/screen/Row';
import { space, type } from '#/components/theme';
import { Employee } from '#/core/helpers/roles';
import { I18n } from '#/core/text/I18n';
import { useMembership } from '../membership';
import type { StaffMember } from '../teamCalls';
import { personOf } from './staff';

type Props = {
  item: StaffMember;
  /** The company is handed over to one of the list: a button says so in place of the way onward. */
  isRemove?: boolean;
  onItemPressed: () => void;
};

/** A mail address that is too long for its line goes on with its host. */
const breakable = (text: string) => text.replace('@', '\u200B@');

/** One of a company's people. Only its owner and managers can open him. */
export function StaffRow({ item, isRemove = false, onItemPressed }: Props) {
  const { teamMember } = useMembership();
  const { name, note } = personOf(item);
  const opens = !isRemove && teamMember?.teamRole !== Employee;
  return (
    <Row
      title={
        <View style={styles.person}>
          <IconTile name="account" size={isRemove ? 44 : 60} round />
          <View style={styles.words}>
            <Text style={type.name}>{breakable(name)}</Text>
            <Text style={type.note}>{note}</Text>
          </View>
        </View>
      }
      control={
        isRemove ? (
          <Button
            size="small"
            accessibilityLabel={`${name}: ${I18n.t('staffCompany.removeHe')}`}
            onPress={onItemPressed}
          >
            {I18n.t('staffCompany.removeHe')}
          </Button>
        ) : undefined
      }
      onPress={opens ? onItemPressed : undefined}
    />
  );
}

const styles = StyleSheet.create({
  person: { flexDirection: 'row', alignItems: 'center', gap: space.m },
  words: { flex: 1, gap: 1 },
});
