/*
 * Draws one pressable row for the user's company, with a name, an optional badge and a text on the
 * right. `navigateRoute` selects one of two modes: with its default, the row carries a dot and a
 * press runs the creation of a company; otherwise a press logs an event and opens the given page.
 */
import { StyleSheet, Text, View } from 'react-native';
import { ActivityIndicator } from '#/components/kit/ActivityIndicator';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { StatusBadge } from '#/components/screen/StatusBadge';
import { space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { navigate } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { useCreateCompany } from '../create/useCreateCompany';

type Props = {
  badgeText?: string;
  /**
   * Needs a six-digit hex colour, because the badge appends `1A` as its alpha: `#112233` becomes
   * the background `#1122331A`, about 10% opaque, behind text in the full colour.
   */
  rolesFontBgColor?: string;
  rightText?: string;
  switchText?: string;
  navigateRoute?: 'StaffCompanyCreate' | 'MyCompany';
};

/** A row that opens the page `navigateRoute` of the user's company, by default the form that creates one. */
export function CompanyEntryRow({
  badgeText,
  rolesFontBgColor = Colors.primary5,
  rightText = I18n.t('staffCompany.clickBuild'),
  switchText = I18n.t('staffCompany.companyManage'),
  navigateRoute = 'StaffCompanyCreate',
}: Props) {
  // Called in both modes, since a hook can't depend on a condition, though a press uses its `run`
  // only if `isNew`.
  const creation = useCreateCompany();
  const isNew = navigateRoute === 'StaffCompanyCreate';
  const newDot = isNew ? <View style={styles.dot} /> : undefined;
  const open = () => {
    trackEvent(eventRecords.teamManage);
    // The empty title lets `MyCompany` show its own, as it reads this parameter with `||`.
    navigate(navigateRoute, { title: '' });
  };
  return (
    <Rows>
      <Row
        title={
          <View style={styles.names}>
            <Text style={type.name}>{switchText}</Text>
            {badgeText ? (
              <StatusBadge
                text={badgeText}
                style={{ backgroundColor: `${rolesFontBgColor}1A` }}
                textStyle={{ color: rolesFontBgColor }}
              />
            ) : null}
          </View>
        }
        value={rightText}
        right={creation.isBusy ? <ActivityIndicator size="small" /> : newDot}
        disabled={creation.isBusy}
        onPress={isNew ? creation.run : open}
      />
    </Rows>
  );
}

const styles = StyleSheet.create({
  names: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: space.s, rowGap: 2 },
  dot: { width: 8, height: 8, borderRadius: 4, backgroundColor: Colors.danger5 },
});
