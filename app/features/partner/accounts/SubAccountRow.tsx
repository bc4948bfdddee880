import { StyleSheet, Text, View } from 'react-native';
import { IconTile } from '#/components/screen/IconTile';
import { Row } from '#/components/screen/Row';
import { space, type } from '#/components/theme';
import { Employee } from '#/core/helpers/roles';
import { useMembership } from '#/features/company';
import type { SubAccountRecord } from './subAccounts';

type Props = {
  item: SubAccountRecord;
  isRemove?: boolean;
  /** "all": only to be read. */
  type?: 'fromNimbo4' | 'all' | (string & {});
  onItemPressed?: () => void;
};

/** A sub-account, or somebody who wants to become one. */
export function SubAccountRow({ item, isRemove = false, type: kind, onItemPressed }: Props) {
  const { teamMember } = useMembership();
  const isFixed = kind === 'all';
  return (
    <Row
      title={
        <View style={styles.person}>
          <IconTile name="account" size={60} round />
          <View style={styles.words}>
            <Text style={type.name}>{item.subUserId.replace('@', '\u200B@')}</Text>
            {item.subUserName ? <Text style={type.note}>{item.subUserName}</Text> : null}
          </View>
        </View>
      }
      arrow={!isFixed && !isRemove && teamMember?.teamRole !== Employee}
      onPress={isFixed ? undefined : onItemPressed}
    />
  );
}

const styles = StyleSheet.create({
  person: { flexDirection: 'row', alignItems: 'center', gap: space.m },
  words: { flex: 1, gap: 1 },
});
