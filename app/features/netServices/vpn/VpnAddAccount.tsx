/*
 * Turns the server's address and key together with each user's name and password into rows on the
 * screen and into plain text for the clipboard or the share dialog. The data comes with the route,
 * not from a read of the router. The user map is copied into state, and each change to it goes
 * through one function that also tells the caller, so that both screens list the same users.
 * Adding a user opens the account sheet, which gets its save callback from `usersAtRouter`.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { lookOnlyNote } from '#/components/network/lookOnlyNote';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { SecretRow } from '#/components/screen/SecretRow';
import { space } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { toast } from '#/core/helpers/toast';
import type { ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import type { VpnAccount } from '#/model/vpn/remoteAccess';
import { clipboard } from '#/platform/clipboard';
import { share } from '#/platform/sharing';
import type { ChangeUsers } from './routes';
import { trackVpn } from './trackVpn';
import { usersAtRouter } from './usersAtRouter';
import { VpnAccountSheet } from './VpnAccountSheet';

/**
 * Shows what each VPN user has to enter on his computer or phone, with buttons to copy it and to send it to him. Users
 * can be added here, too.
 */
export default function VpnAddAccount({ route }: ScreenProps<'VpnAddAccount'>) {
  const t = I18n.t;
  const { network, maxAccountNum, serverInfo, refreshFunc } = route.params;
  useHeader({ title: t('vpnConfig.gotoCopy'), subtitle: network.networkName });
  // The screen's own copy of the users. The route's params stay as they were when the screen
  // opened, so a user who is added here would not appear without this state.
  const [accountMap, setAccountMap] = useState(route.params.accountMap);
  const [isAdding, setAdding] = useState(false);
  const users = Object.values(accountMap);
  // Applies one change in two places: to this screen's map and, if the caller gave a
  // `refreshFunc`, to the caller's. `change` is a function of the current map, so each side works
  // from its own state.
  const showUsers: ChangeUsers = (change) => {
    setAccountMap(change);
    refreshFunc?.(change);
  };
  const { addAccCallBack } = usersAtRouter(network, showUsers);

  const title = t('vpnConfig.dataTitle', { name: network.networkName });
  /** Returns the data of a VPN user as lines of text, without what isn't known. */
  const textFor = ({ account, password }: VpnAccount) =>
    [
      ['vpnConfig.type', t('vpnConfig.typeName')],
      ['vpnConfig.server', serverInfo.ip],
      ['vpnConfig.secretKey', serverInfo.secretKey],
      ['vpnConfig.userName', account],
      ['vpnConfig.password', password],
    ]
      .flatMap(([label = '', value]) => (value ? labelled(t(label), value) : []))
      .join('\n');
  // The title goes above the data, as the clipboard holds just one text. `textFor` drops lines
  // without a value: if only the password is unknown, the lines for type, server, key and name
  // follow the title.
  const copy = (user: VpnAccount) => {
    trackVpn(network, eventRecords.evVpnClickCopyInfo);
    // The second handler runs only if writing to the clipboard fails, so just one of the two
    // messages appears.
    clipboard.setString(`${title}\n${textFor(user)}`).then(
      () => toast.success(t('diagnoise.copySuccess')),
      () => toast.showCenterTips(t('vpnConfig.notCopied')),
    );
  };
  // Here the title is handed over separately, so it isn't repeated in the text. A failure ends in
  // a tip; success shows no message of its own.
  const send = (user: VpnAccount) => {
    trackVpn(network, eventRecords.evVpnClickShare);
    share({ title, text: textFor(user) }).catch(() => toast.showCenterTips(t('components.couldNotShare')));
  };
  // The row for adding is disabled once the limit is reached: with a limit of 5, it works at 4
  // users, and at 5 it shows the limit note instead. If `lookOnlyNote` returns a note, that
  // replaces the row, so the sheet can't be opened from here.
  return (
    <Screen>
      <Rows title={t('vpnConfig.forAll')} note={t('vpnConfig.serverMoves')}>
        <Row title={t('vpnConfig.type')} value={t('vpnConfig.typeName')} />
        <Row title={t('vpnConfig.server')} value={serverInfo.ip || '–'} />
        <SecretRow title={t('vpnConfig.secretKey')} value={serverInfo.secretKey} />
      </Rows>
      {users.map((user) => (
        <Rows key={user.account} title={user.account}>
          <Row title={t('vpnConfig.userName')} value={user.account} />
          {user.password ? (
            <SecretRow title={t('vpnConfig.password')} value={user.password} />
          ) : (
            <Row title={t('vpnConfig.password')} value={t('vpnConfig.unknownPassword')} />
          )}
          <View style={styles.buttons}>
            <Button style={styles.button} onPress={() => copy(user)}>
              {t('vpnConfig.copy')}
            </Button>
            <Button type="primary" style={styles.button} onPress={() => send(user)}>
              {t('vpnConfig.send')}
            </Button>
          </View>
        </Rows>
      ))}
      {lookOnlyNote(network) ?? (
        <Rows>
          <Row
            icon="plus"
            iconColor={Colors.primary5}
            title={t('vpnConfig.accountConfig')}
            note={users.length < maxAccountNum ? undefined : t('vpnConfig.userLimit')}
            disabled={users.length >= maxAccountNum}
            arrow={false}
            onPress={() => setAdding(true)}
          />
        </Rows>
      )}
      {isAdding ? <VpnAccountSheet onSave={addAccCallBack} onClose={() => setAdding(false)} /> : null}
    </Screen>
  );
}

const styles = StyleSheet.create({
  buttons: { flexDirection: 'row', gap: space.m, padding: space.l, paddingTop: space.s },
  button: { flex: 1 },
});
