import { StyleSheet, Text, View } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { Press } from '#/components/kit/Press';
import { IconTile } from '#/components/screen/IconTile';
import { LateNotice } from '#/components/screen/LateNotice';
import { space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { activationText } from '#/features/account';
import { _identityName, givenName, useMembership } from '#/features/company';
import { useLogin } from './useLogin';

type Props = {
  /** False until the account is activated. */
  isActivate?: boolean;
  /** When the account ends unless it is activated, in milliseconds; 0 or absent if that is unknown. */
  expiredTime?: number;
  onPressActivate?: () => void;
};

/** Shows the user's name and role, or invites him to sign in. Warns if his account isn't activated. */
export function UserInfoHeader({ isActivate = true, expiredTime, onPressActivate }: Props) {
  const t = I18n.t;
  const login = useLogin();
  const { teamMember } = useMembership();
  const name = login ? givenName(teamMember?.fullName) || login.account : t('account.clickLogin');
  const note = login ? _identityName(teamMember?.teamRole) : t('account.loginMoreOK');
  const title = t('staffCompany.userTitle');
  return (
    <>
      <Press
        aria-label={[name, note].filter(Boolean).join(', ')}
        onPress={() => (login ? navigate('UserCenterDetail', { title }) : navigate('Login'))}
        style={styles.row}
      >
        <IconTile name="account" size={50} round tone={login ? 'primary' : 'neutral'} style={styles.portrait} />
        <View style={styles.names}>
          <Text numberOfLines={1} style={type.title}>
            {name}
          </Text>
          {note ? <Text style={styles.note}>{note}</Text> : null}
        </View>
        <Iconfont name="youbian" color={Colors.text3} />
      </Press>
      {isActivate ? null : (
        <LateNotice text={activationText(expiredTime)} action={t('account.activateNow')} onAction={onPressActivate} />
      )}
    </>
  );
}

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.m,
    paddingHorizontal: space.xs,
    paddingVertical: space.s,
  },
  portrait: { borderWidth: 2, borderColor: Colors.bg3 },
  names: { flex: 1, gap: 2 },
  note: { ...type.text, color: Colors.text2 },
});
