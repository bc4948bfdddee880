import { useState } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { useSelector } from 'react-redux';
import { Notice } from '#/components/screen/Notice';
import { Constant } from '#/core/constants/Constant';
import type { StoreState } from '#/core/store/types';
import { I18n } from '#/core/text/I18n';
import { ActivateAccountModal } from '#/features/account';
import { useTurn } from '../popups/useTurn';

/** Accounts whose user has been told in this run. */
const informedAccounts = new Set<string>();

/**
 * Says how long the account still works without being activated. A dialog tells how to activate it: it opens by itself
 * once, then at a press. Shows nothing if the account is activated.
 */
export function Activation({ style }: { style: StyleProp<ViewStyle> }) {
  const { account = '', isActivate, remainDay = 0 } = useSelector(({ app }: StoreState) => app.nimboAuth) ?? {};
  const isWaiting = Constant.isIntlVersion() && isActivate === false;
  const [isClosed, setClosed] = useState(informedAccounts.has(account));
  const isMyTurn = useTurn(isWaiting && !isClosed);
  if (!isWaiting) return null;
  const close = () => {
    informedAccounts.add(account);
    setClosed(true);
  };
  return (
    <View style={style}>
      <Notice
        text={I18n.t('account.notActivateTip', { num: remainDay })}
        action={I18n.t('account.activateNow')}
        onAction={() => setClosed(false)}
      />
      <ActivateAccountModal visible={isMyTurn} onClose={close} />
    </View>
  );
}
