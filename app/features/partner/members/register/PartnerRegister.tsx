/*
 * Opens the way into the partner programme: reads the application and its distributor, then shows
 * either the state of a submitted application or the form. The default component takes the
 * parameters from the route, sets the header and waits for an account. Both parts are read before
 * the form appears, because the form takes its first values from them.
 */
import { useHeader } from '#/components/header/useHeader';
import { ReadingScreen } from '#/components/screen/ReadingScreen';
import { SignedIn } from '#/components/screen/SignedIn';
import type { ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { backTo } from '../backTo';
import { ApplicationState } from './ApplicationState';
import { APPLICATION_KEY, isSubmitted, type PartnerApplication, readApplication } from './application';
import { RegisterForm } from './RegisterForm';
import { readDistributor } from './useDistributor';

/**
 * `partnerData` is an application that the caller has already read; `routeName` is handed to
 * `backTo` and to the form.
 */
type Props = { route: { key: string }; account: string; partnerData?: PartnerApplication; routeName?: string };

/**
 * Shows the form with which a company applies for the partner programme or, once it is submitted, the state of the
 * application.
 */
function Application({ route, account, partnerData, routeName }: Props) {
  // "form" keeps this entry apart from that of `PartnerRegisterSucc`, which holds a bare
  // application and not a pair. The route's key gives each opened screen an entry of its own.
  const query = useRead([APPLICATION_KEY, account, 'form', route.key], async () => {
    // An application from the route saves one read. The distributor is read afterwards in both
    // cases, since it is looked up from the application's values.
    const application = partnerData ?? (await readApplication(account));
    return { application, distributor: await readDistributor(application) };
  });
  // An application without a `stepName` was never sent, so the form gets no `before` and treats it
  // as a first one.
  return (
    <ReadingScreen query={query} failure={I18n.t('Partner.statusFailed')}>
      {({ application, distributor }) =>
        isSubmitted(application) ? (
          <ApplicationState state={application.stepName} onRefresh={() => void query.refetch()} />
        ) : (
          <RegisterForm
            route={route}
            account={account}
            before={application.stepName ? application : undefined}
            firstDistributor={distributor}
            routeName={routeName}
          />
        )
      }
    </ReadingScreen>
  );
}

/** Applies for the partner programme. Shows the outcome. */
export default function PartnerRegister({ route }: ScreenProps<'PartnerRegister'>) {
  const { partnerData, routeName } = route.params ?? {};
  useHeader({ title: I18n.t('Partner.registerTitle'), onBack: backTo(route, routeName) });
  return <SignedIn>{(account) => <Application {...{ route, account, partnerData, routeName }} />}</SignedIn>;
}
