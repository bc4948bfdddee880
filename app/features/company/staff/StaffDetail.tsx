/*
 * Shows one member of the company and, as far as the user's rights go, lets him edit the note, set
 * the role or remove the member. The route brings a copy of the member, which gives way to the
 * entry in the staff list once that is loaded. The note, the role and the removal each have their
 * own write, all tied to STAFF_KEY, and one loading dialog covers the three. `openSheet` decides
 * which of the two dialogs is open.
 */
import { useRef, useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { askBefore } from '#/components/overlay/askBefore';
import { LoadingModal } from '#/components/overlay/LoadingModal';
import { Empty } from '#/components/screen/Empty';
import { Notice } from '#/components/screen/Notice';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { type } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import { Colors } from '#/core/constants/Colors';
import { Constant } from '#/core/constants/Constant';
import { toast } from '#/core/helpers/toast';
import { back, replace, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useMembership } from '../membership';
import { _identityName } from '../roleLabels';
import type { StaffMember } from '../teamCalls';
import { NoteEditor } from './NoteEditor';
import { PermissionSheet } from './PermissionSheet';
import { PersonCard } from './PersonCard';
import { CallButton } from './ReachButton';
import { changeMember, personOf, removeMember, rightsOver, STAFF_KEY, saveNote, useStaff } from './staff';

/**
 * Shows the page of a member of the company. Without `item`, the member, a button leads to the list of all members
 * instead.
 */
export default function StaffDetail({ route }: ScreenProps<'staffDetail'>) {
  const t = I18n.t;
  const { item, title } = route.params ?? {};
  useHeader({ title: title || t('staffCompany.staffManage') });
  // The hooks that need a member live in MemberPage, so they don't run without one and this early
  // return can't change their order.
  if (item) return <MemberPage route={route} item={item} />;
  return (
    <Screen>
      <Empty
        icon="mystaff"
        title={t('staffCompany.chooseStaff')}
        action={t('staffCompany.staffList')}
        onAction={() => replace('StaffList')}
      />
    </Screen>
  );
}

/**
 * Shows a member of the company. If the user's own role allows it, he can change the note about the member and his
 * role, or remove him.
 */
function MemberPage({ route, item }: Pick<ScreenProps<'staffDetail'>, 'route'> & { item: StaffMember }) {
  const t = I18n.t;
  const staff = useStaff();
  // The ids are compared as text, so 7 from one source matches "7" from another.
  const foundMember = staff.data?.find(({ userId }) => `${userId}` === `${item.userId}`);
  const member = foundMember ?? item;
  // Until the membership has a `teamMember`, the rights are worked out from an empty object.
  const { teamMember = {} } = useMembership();
  const { mayNote, mayPermit, mayRemove } = rightsOver(teamMember, member);
  const { name, note } = personOf(member);
  // One value for both dialogs, so they can't be open together; undefined means that both are
  // closed.
  const [openSheet, setOpenSheet] = useState<'permission' | 'note'>();

  const permitting = useWrite((teamRole: string) => changeMember(member.userId, { teamRole }), [STAFF_KEY]);
  // The same object on every render. It holds the note as it was when the editor opened, and
  // saveNote gets it along with the new text. Changing it draws nothing anew.
  const seen = useRef({ seenNote: '' }).current;
  /** Why the note could not be saved. */
  const [fault, setFault] = useState<string>();
  // The editor closes only in the callback for success. After a failure it stays open, with the
  // reason in `fault` and the typed text still there.
  const noting = useWrite(
    (remark: string) => saveNote(member.userId, remark, seen),
    [STAFF_KEY],
    () => setOpenSheet(undefined),
    { setFault },
  );
  const openNote = () => {
    setFault(undefined);
    // Taken at opening and not at saving, because the staff list may bring another note while the
    // user types.
    seen.seenNote = member.remark ?? '';
    setOpenSheet('note');
  };
  const confirmNote = (remark: string) => {
    // NoteEditor trims the text first, so "Tall " typed over "Tall" counts as unchanged. No write
    // runs then, so its success callback can't close the editor and this line must.
    if (remark === seen.seenNote) setOpenSheet(undefined);
    else noting.run(remark);
  };
  // Leaves the page only after the removal has succeeded; `route` tells `back` which page is
  // meant.
  const removing = useWrite(removeMember, [STAFF_KEY], () => {
    back(route);
    toast.showCenterTips(t('staffCompany.removed', { name }), 2000);
  });
  // Nothing is sent until the user has agreed in the dialog.
  const askToRemove = () =>
    askBefore(
      {
        title: t('staffCompany.removeQuestion', { name }),
        message: t('staffCompany.removeEffect'),
        act: t('devDetail.remove'),
      },
      () => removing.run(member.userId),
    );

  // Only a loaded list with somebody in it can prove that the member has left. With users 3 and 4
  // in the list and 7 on this page, the notice appears; while the list is undefined or empty, the
  // copy from the route is shown. This return must stay below the hooks, which have to run in the
  // same order on every render.
  if (staff.data?.length && !foundMember) {
    return (
      <Screen>
        <PersonCard name={name} />
        <Notice text={t('staffCompany.hasLeft')} />
      </Screen>
    );
  }
  // The role's row sits inside the block for the note, so `mayPermit` has an effect only together
  // with `mayNote`. The call button is left out in the international edition, where people are
  // invited by mail address.
  return (
    <Screen>
      <PersonCard name={name} note={note}>
        {Constant.isIntlVersion() ? null : <CallButton name={name} phone={member.phone} />}
      </PersonCard>
      {mayNote ? (
        <Rows>
          <Row
            title={t('staffCompany.note')}
            note={
              <Text style={member.remark ? type.text : styles.none}>{member.remark || t('staffCompany.noNote')}</Text>
            }
            onPress={openNote}
          />
          {mayPermit ? (
            <Row
              title={t('staffCompany.staffPermitedit')}
              value={_identityName(member.teamRole)}
              onPress={() => setOpenSheet('permission')}
            />
          ) : null}
        </Rows>
      ) : null}
      {mayRemove ? (
        <Rows>
          <Row title={t('staffCompany.removeStaff')} danger arrow={false} onPress={askToRemove} />
        </Rows>
      ) : null}
      <NoteEditor
        isOpen={openSheet === 'note'}
        note={member.remark ?? ''}
        fault={fault}
        onChange={() => setFault(undefined)}
        onClose={() => setOpenSheet(undefined)}
        onConfirm={confirmNote}
      />
      <PermissionSheet
        isOpen={openSheet === 'permission'}
        role={member.teamRole}
        onClose={() => setOpenSheet(undefined)}
        onConfirm={(role) => {
          // Closes at once, before any answer from the cloud, unlike the note editor, which waits
          // for success.
          setOpenSheet(undefined);
          if (role !== member.teamRole) permitting.run(role);
        }}
      />
      <LoadingModal visible={permitting.isBusy || noting.isBusy || removing.isBusy} txt={t('common.pleaseWait2')} />
    </Screen>
  );
}

const styles = StyleSheet.create({
  none: { ...type.text, color: Colors.text2 },
});
