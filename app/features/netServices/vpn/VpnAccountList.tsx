import { useState } from 'react';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import type { VpnAccount, VpnAccounts } from '#/model/vpn/remoteAccess';
import { VpnAccountSheet } from './VpnAccountSheet';

/** Each rejects with an error for the user. */
export type UserChanges = {
  addAccCallBack: (userName: string, password: string) => Promise<unknown>;
  editCallBack: (userName: string, password: string) => Promise<unknown>;
  deleteCallBack: (userName: string) => Promise<unknown>;
};

type Props = UserChanges & { accountMap: VpnAccounts; maxNum: number; isReadOnly?: boolean };

/**
 * Lists the users of a VPN, up to `maxNum`. The user adds one, or presses one to change his password or delete him;
 * `addAccCallBack`, `editCallBack` and `deleteCallBack` then carry that out.
 */
export function VpnAccountList({ accountMap, maxNum, isReadOnly, ...changes }: Props) {
  const t = I18n.t;
  const [editedUser, editUser] = useState<VpnAccount | 'new'>();
  const close = () => editUser(undefined);
  const users = Object.values(accountMap);
  const isFull = users.length >= maxNum;
  return (
    <>
      <Rows title={t('vpnConfig.users', { count: `${users.length}/${maxNum}` })}>
        {isReadOnly ? null : (
          <Row
            icon="plus"
            iconColor={Colors.primary5}
            title={t('vpnConfig.accountConfig')}
            note={isFull ? t('vpnConfig.userLimit') : undefined}
            arrow={false}
            disabled={isFull}
            onPress={() => editUser('new')}
          />
        )}
        {users.map((user) => (
          <Row
            key={user.account}
            icon="account"
            title={user.account}
            onPress={isReadOnly ? undefined : () => editUser(user)}
          />
        ))}
      </Rows>
      {editedUser === 'new' ? <VpnAccountSheet onSave={changes.addAccCallBack} onClose={close} /> : null}
      {editedUser && editedUser !== 'new' ? (
        <VpnAccountSheet
          user={editedUser}
          onSave={changes.editCallBack}
          onDelete={changes.deleteCallBack}
          onClose={close}
        />
      ) : null}
    </>
  );
}
