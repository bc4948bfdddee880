import { useEffect } from 'react';
import { useSelector } from 'react-redux';
import { NoData } from '#/components/screen/NoData';
import { Reading } from '#/components/screen/Reading';
import { Skeleton } from '#/components/screen/Skeleton';
import type { StoreState } from '#/core/store/types';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import type { SmartSceneBusiness } from '#/model/scene/smart/initSmartScene';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { ProgramIntroduction } from '#/services/cloud/smartScene';
import { HowTo } from './HowTo';
import { PlanView } from './PlanView';
import { ProgramView } from './ProgramView';
import { readPlan } from './planMaterial';
import { useIntroduction } from './useIntroduction';

type Program = Pick<SmartSceneBusiness, 'key' | 'name'>;

/** Returns the programme that the user has chosen, or in a group of programmes the chosen one there. */
const useChosenProgram = (): Program | undefined => {
  const programs = useSelector(({ internet }: StoreState) => internet.smartSceneArray) as SmartSceneBusiness[];
  const program = programs.find(({ isChecked }) => isChecked);
  return program?.subList?.length ? program.subList.find(({ isChecked }) => isChecked) : program;
};

type Props = {
  network: NetworkRecord;
  /** A programme to show instead of the chosen one, on a page that doesn't explain it. */
  curSene?: Program;
};

/** Introduces a programme that the network doesn't have yet. */
export function SmartViewPrePare({ network, curSene }: Props) {
  const chosenProgram = useChosenProgram();
  const program = curSene ?? chosenProgram;
  if (!program) return <NoData />;
  return <Introduction key={program.key} network={network} program={program} isAlone={!!curSene} />;
}

/**
 * Shows what a programme does, and how to set it up. Uses the cloud's texts and films if it has some, otherwise the
 * app's pictures. `isAlone`: nothing else on the page explains the programme. Then it is always the app's pictures,
 * with a name and a description.
 */
function Introduction({ network, program, isAlone }: { network: NetworkRecord; program: Program; isAlone: boolean }) {
  const { key, name } = program;
  const query = useIntroduction(network, key);
  const { data: { plan, material } = {}, isPending } = useRead(['programPlan', key], () => readPlan(key));
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each showing
  useEffect(() => {
    if (plan) trackEvent(eventRecords.evLookSmartSceneABIntro, { plan, scheme: name }, { network });
  }, [plan]);
  const renderDescription = (introduction: ProgramIntroduction) => {
    if (!material || isAlone) return <ProgramView program={program} introduction={introduction} isAlone={isAlone} />;
    return <PlanView network={network} program={program} introduction={introduction} material={material} />;
  };
  const loading = (
    <>
      <Skeleton kind="block" />
      <Skeleton rows={5} />
    </>
  );
  if (isPending) return loading;
  return (
    <Reading
      query={query}
      loading={loading}
      failure={I18n.t('NetSceneSmart.introductionNotRead')}
      isEmpty={({ introduction }) => !introduction}
      empty={<NoData />}
    >
      {({ introduction }) =>
        introduction && (
          <>
            {renderDescription(introduction)}
            <HowTo network={network} program={program} steps={introduction.configSteps} />
          </>
        )
      }
    </Reading>
  );
}
