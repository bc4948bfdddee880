import { StackActions, useNavigation } from '@react-navigation/native';
import { useLayoutEffect } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { I18n } from '#/core/text/I18n';

/** A password is changed the way a lost one is: with a code that the account's owner gets. */
export default function UserPasswordEn() {
  useHeader({ title: I18n.t('userCenterIntl.password') });
  const navigation = useNavigation();
  useLayoutEffect(() => navigation.dispatch(StackActions.replace('ResetPwdEn')), [navigation]);
  return null;
}
