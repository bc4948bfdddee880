/*
 * Passes the route's plan to PlanRows inside the shared closing page; `hasAddresses` stands after
 * the spread, so it is set whatever the plan holds.
 */
import type { ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { PlanRows } from './PlanRows';
import { SetUpDone } from './SetUpDone';

/** The end of the wizard. */
export default function PageSceneSetSuccess({ route: { params } }: ScreenProps<'PageSceneSetSuccess'>) {
  return (
    <SetUpDone
      network={params.network}
      text={I18n.t('sceneSetSuccess.isReady')}
      note={I18n.t('sceneSetSuccess.canChange')}
    >
      <PlanRows {...params.plan} hasAddresses />
    </SetUpDone>
  );
}
