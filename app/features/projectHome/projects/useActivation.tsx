import { type ReactNode, useState } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { useSelector } from 'react-redux';
import { Notice } from '#/components/screen/Notice';
import { Constant } from '#/core/constants/Constant';
import type { StoreState } from '#/core/store/types';
import { I18n } from '#/core/text/I18n';
import { ActivateAccountModal, activationText } from '#/features/account';
import { useTurn } from '../popups/useTurn';

/** Accounts whose user has been told in this run. */
const informedAccounts = new Set<string>();

/**
 * For an account that isn't activated yet, returns a notice that says how long it still works, and a dialog that tells
 * how to activate it. The dialog opens by itself once, then at a press on the notice. It doesn't belong in the list of
 * projects, with which it would close.
 */
export const useActivation = (style: StyleProp<ViewStyle>): { notice?: ReactNode; dialog?: ReactNode } => {
  const { account = '', isActivate, expiredTime } = useSelector(({ app }: StoreState) => app.nimboAuth) ?? {};
  const isWaiting = Constant.isIntlVersion() && isActivate === false;
  const [isClosed, setClosed] = useState(informedAccounts.has(account));
  const isMyTurn = useTurn(isWaiting && !isClosed);
  if (!isWaiting) return {};
  const close = () => {
    informedAccounts.add(account);
    setClosed(true);
  };
  return {
    notice: (
      <View style={style}>
        <Notice
          text={activationText(expiredTime)}
          action={I18n.t('account.activateNow')}
          onAction={() => setClosed(false)}
        />
      </View>
    ),
    dialog: <ActivateAccountModal visible={isMyTurn} onClose={close} />,
  };
};
