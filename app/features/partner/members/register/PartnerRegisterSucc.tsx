/*
 * Reads the user's application and shows how it stands, or offers the form if there is nothing
 * under way. A state passed in by the route is shown until the read brings data, so someone who
 * has just applied sees the outcome at once. After that the application itself decides.
 */
import { useHeader } from '#/components/header/useHeader';
import { Empty } from '#/components/screen/Empty';
import { ReadingScreen } from '#/components/screen/ReadingScreen';
import { Screen } from '#/components/screen/Screen';
import { SignedIn } from '#/components/screen/SignedIn';
import { Skeleton } from '#/components/screen/Skeleton';
import { replace, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { backTo } from '../backTo';
import { ApplicationState } from './ApplicationState';
import { APPLICATION_KEY, isSubmitted, readApplication } from './application';

/**
 * Shows the state of the user's application for the partner programme, and leads to the form if he has to apply again.
 */
function Outcome({ account, partnerState }: { account: string; partnerState?: string }) {
  const t = I18n.t;
  // Called before the early return, as hooks must run in the same order in each render; it also
  // lets the read go on while the known state is shown. If the read fails without data, the known
  // state stays in place of the failure text.
  const query = useRead([APPLICATION_KEY, account], () => readApplication(account));
  // Show what is known already.
  if (partnerState && !query.data)
    return <ApplicationState state={partnerState} onRefresh={() => void query.refetch()} />;
  // There are three outcomes: a submitted application shows its state, one with a `stepName` that
  // isn't submitted asks the user to apply again, and one without says that he hasn't applied.
  return (
    <ReadingScreen query={query} failure={t('Partner.statusFailed')} loading={<Skeleton />}>
      {(application) =>
        isSubmitted(application) ? (
          <ApplicationState state={application.stepName} onRefresh={() => void query.refetch()} />
        ) : (
          <Screen>
            <Empty
              icon="mystaff"
              title={t(application.stepName ? 'Partner.reRegisterTip' : 'Partner.notApplied')}
              action={t('Partner.registerTitle')}
              onAction={() => replace('PartnerRegister')}
            />
          </Screen>
        )
      }
    </ReadingScreen>
  );
}

/** Shows whether the user's application has been approved. */
export default function PartnerRegisterSucc({ route }: ScreenProps<'PartnerRegisterSucc'>) {
  // The parameters are optional: without `partnerState` the screen starts with the skeleton.
  const { partnerState, routeName } = route.params ?? {};
  useHeader({ title: I18n.t('Partner.title'), onBack: backTo(route, routeName) });
  return <SignedIn>{(account) => <Outcome {...{ account, partnerState }} />}</SignedIn>;
}
