import { useSelector } from 'react-redux';
import { useHeader } from '#/components/header/useHeader';
import { Empty } from '#/components/screen/Empty';
import { Screen } from '#/components/screen/Screen';
import { navigate } from '#/core/navigation';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import type { StoreState } from '#/core/store/types';
import { I18n } from '#/core/text/I18n';
import { getAppName } from '#/platform/phone';

/** The home editions' first page: signing in works, the home's own pages are still to come. */
export default function HomeStart() {
  const account = useSelector(({ app }: StoreState) => app.nimboAuth?.account);
  useHeader({ title: getAppName(), noBack: true });
  return (
    <Screen>
      <Empty
        icon="home"
        title={account ?? I18n.t('homeStart.title')}
        text={I18n.t('homeStart.text')}
        action={I18n.t(account ? 'homeStart.signOut' : 'homeStart.signIn')}
        onAction={() => (account ? store.dispatch(appActions.logout()) : navigate('Login'))}
      />
    </Screen>
  );
}
