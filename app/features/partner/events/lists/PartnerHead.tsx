import { StyleSheet, Text, View } from 'react-native';
import { Card } from '#/components/screen/Card';
import { StatusBadge } from '#/components/screen/StatusBadge';
import { space, type } from '#/components/theme';
import { Owner } from '#/core/helpers/roles';
import { I18n } from '#/core/text/I18n';
import { _identityName, givenName } from '#/features/company';
import type { VadUserInfo } from '../routes';

const types = ['', 'Workshop.VAD', 'Workshop.SUB', 'Workshop.CSE', 'Workshop.SALE'];

export const PartnerType = ({ type = 0 }: Pick<VadUserInfo, 'type'>) =>
  types[type] ? <StatusBadge tone={type <= 2 ? 'primary' : 'warning'} text={I18n.t(types[type])} /> : null;

/** Shows the organiser of the events: a colleague by his name, a partner by his account. */
export function PartnerHead({ organiser, isColleague }: { organiser: VadUserInfo; isColleague?: boolean }) {
  const { vadUserId = '', vadCountry, vadCompany, teamRole, fullName, phone = '' } = organiser;
  const name = givenName(fullName);
  return (
    <Card>
      <View style={styles.head}>
        {isColleague && teamRole ? (
          <StatusBadge tone={teamRole === Owner ? 'warning' : 'primary'} text={_identityName(teamRole)} />
        ) : null}
        {isColleague ? null : <PartnerType type={organiser.type} />}
        <Text style={[type.name, styles.name]}>{isColleague ? name || phone : vadUserId}</Text>
        {!isColleague && vadCountry ? <StatusBadge text={vadCountry} /> : null}
      </View>
      {isColleague && !name ? null : <Text style={type.text}>{isColleague ? phone : vadCompany}</Text>}
    </Card>
  );
}

const styles = StyleSheet.create({
  head: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: space.s },
  name: { flexShrink: 1 },
});
