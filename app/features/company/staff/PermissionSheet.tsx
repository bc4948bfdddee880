/*
 * Lets the user pick one of two roles in a bottom sheet and hands the pick to the caller.
 * PermissionSheet only frames the content; RoleChoice keeps the pick in its own state until the
 * confirm button passes it on. Nothing is saved here: the caller writes the role, and closes the
 * sheet after either button by turning `isOpen` off.
 */
import { useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { Press } from '#/components/kit/Press';
import { ModalSheet } from '#/components/overlay/ModalSheet';
import { outlineColor, radius, size, space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { Employee, Manager } from '#/core/helpers/roles';
import { I18n } from '#/core/text/I18n';
import { _identityName } from '../roleLabels';

/** A member becomes owner only by `handOver`. */
const roles = [Manager, Employee];

/**
 * `role` is the member's present role, from which the choice starts. `onConfirm` gets the chosen
 * role even when it equals `role`.
 */
type Props = { isOpen: boolean; role: string; onClose: () => void; onConfirm: (role: string) => void };

/** A sheet on which the user chooses a member's role in the company. Only its two buttons close it. */
export function PermissionSheet({ isOpen, role, onClose, onConfirm }: Props) {
  return (
    <ModalSheet
      isOpen={isOpen}
      position="bottom"
      backdropOpacity={0.5}
      backdropPressToClose={false}
      backButtonClose={false}
      swipeToClose={false}
      label={I18n.t('staffCompany.staffPermission')}
      style={styles.sheet}
    >
      <RoleChoice role={role} onClose={onClose} onConfirm={onConfirm} />
    </ModalSheet>
  );
}

/** The sheet's content: the roles side by side, and what the chosen one allows. */
function RoleChoice({ role, onClose, onConfirm }: Omit<Props, 'isOpen'>) {
  const t = I18n.t;
  // `role` is read only when this content mounts. A later change of the prop doesn't move the
  // choice, and an abandoned choice lasts for as long as the content stays mounted.
  const [chosenRole, setChosenRole] = useState(role);
  return (
    <>
      <View style={styles.head}>
        <Press role="button" onPress={onClose} style={styles.answer}>
          <Text style={[type.row, { color: Colors.text2 }]}>{t('common.cancel')}</Text>
        </Press>
        <Text role="heading" numberOfLines={2} style={styles.title}>
          {t('staffCompany.staffPermission')}
        </Text>
        <Press role="button" onPress={() => onConfirm(chosenRole)} style={styles.answer}>
          <Text style={[type.name, { color: Colors.primary5 }]}>{t('common.confirm')}</Text>
        </Press>
      </View>
      <ScrollView
        horizontal
        role="radiogroup"
        showsHorizontalScrollIndicator={false}
        style={styles.list}
        contentContainerStyle={styles.chips}
      >
        {roles.map((otherRole) => {
          // One state value decides for both chips, so at most one is checked. If the sheet starts
          // with Employee and the user presses the Manager chip, the check moves there and the
          // text below changes to what a manager may do.
          const isChosen = otherRole === chosenRole;
          return (
            <Press
              key={otherRole}
              role="radio"
              aria-checked={isChosen}
              onPress={() => setChosenRole(otherRole)}
              style={[styles.chip, isChosen && styles.chosen]}
            >
              <Text style={[type.row, isChosen && styles.chosenText]}>{_identityName(otherRole)}</Text>
            </Press>
          );
        })}
      </ScrollView>
      <Text style={styles.note}>
        {t(chosenRole === Manager ? 'staffCompany.managerMay' : 'staffCompany.employeeMay')}
      </Text>
    </>
  );
}

/**
 * `flexGrow: 0` on `list` keeps the horizontal ScrollView as high as its chips; by default it
 * would grow into the spare height of the sheet. `answer` gives both buttons the same minimum
 * width, which helps to keep the title in the middle.
 */
const styles = StyleSheet.create({
  sheet: { minHeight: 200 },
  head: { flexDirection: 'row', alignItems: 'center', paddingHorizontal: space.s, paddingVertical: space.xs },
  answer: { minWidth: 72, minHeight: size.touch, alignItems: 'center', justifyContent: 'center' },
  title: { ...type.header, flex: 1, textAlign: 'center' },
  list: { flexGrow: 0 },
  chips: { gap: space.m, paddingHorizontal: space.l, paddingVertical: space.s },
  chip: {
    minHeight: size.touch,
    justifyContent: 'center',
    paddingHorizontal: space.xl,
    borderWidth: 1,
    borderColor: outlineColor,
    borderRadius: radius.full,
  },
  chosen: { borderColor: Colors.primary5, backgroundColor: Colors.primary1 },
  chosenText: { color: Colors.primary5 },
  note: { ...type.note, paddingHorizontal: space.l, paddingTop: space.s, paddingBottom: space.xl },
});
