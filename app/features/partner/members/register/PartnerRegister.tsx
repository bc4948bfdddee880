import { useSelector } from 'react-redux';
import { useHeader } from '#/components/header/useHeader';
import { ReadingScreen } from '#/components/screen/ReadingScreen';
import { Screen } from '#/components/screen/Screen';
import type { ScreenProps } from '#/core/navigation';
import type { StoreState } from '#/core/store/types';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { SignIn } from '../../SignIn';
import { backTo } from '../backTo';
import { ApplicationState } from './ApplicationState';
import { APPLICATION, isOnItsWay, readApplication } from './application';
import { RegisterForm } from './RegisterForm';
import { readDistributor } from './useDistributor';

/** The way into the partner programme: an application, and what became of it. */
export default function PartnerRegister({ route }: ScreenProps<'PartnerRegister'>) {
  const t = I18n.t;
  const { partnerData, routeName } = route.params ?? {};
  useHeader({ title: t('Partner.registerTitle'), onBack: backTo(route, routeName) });
  const account = useSelector(({ app }: StoreState) => app.nimboAuth?.account ?? '');
  const read = useRead([APPLICATION, account, 'form'], async () => {
    const application = partnerData ?? (account ? await readApplication(account) : {});
    return { application, distributor: await readDistributor(application) };
  });
  if (!account) {
    return (
      <Screen>
        <SignIn />
      </Screen>
    );
  }
  return (
    <ReadingScreen read={read} failure={t('Partner.statusFailed')}>
      {({ application, distributor }) =>
        isOnItsWay(application) ? (
          <ApplicationState state={application.stepName} onRefresh={() => void read.refetch()} />
        ) : (
          <RegisterForm
            account={account}
            before={application.stepName ? application : undefined}
            first={distributor}
            routeName={routeName}
          />
        )
      }
    </ReadingScreen>
  );
}
