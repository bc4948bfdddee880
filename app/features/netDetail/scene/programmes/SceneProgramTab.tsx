import { type ReactNode, useRef } from 'react';
import { useWrite } from '#/core/changes/useWrite';
import { sceneProgramKeyList } from '#/model/scene/sceneTables';
import { chosenProgram, type SceneProgramRow, usePrograms } from '../../networkPage/programs';
import { useCardEvent } from '../../networkPage/useCardEvent';
import { useTools } from '../../toolbox/useTools';
import type { DetailWidgetProps } from '../../widgets/DetailWidgetProps';
import { askBeforeSetUp, askForPolicies } from './jumpToApplyConf';
import type { Launch } from './launching';
import { NetworkPlan } from './NetworkPlan';
import { NetworkView } from './NetworkView';
import { openCurretScene } from './openCurretScene';
import { ProgramView } from './ProgramView';

const { base, cctv, iptv, policyRoute } = sceneProgramKeyList;

type Props = DetailWidgetProps & {
  tools: ReactNode;
  /** Asks how the set-up went, below the network. */
  rating: ReactNode;
  asksForScene: boolean;
};

/** Shows what the user has chosen in the tabs above: a programme, or the network itself. */
export function SceneProgramTab({ network, fromNimbo, tools, rating, asksForScene }: Props) {
  const programs = usePrograms(network) ?? [];
  const { toolbox, overlay } = useTools({ network, fromNimbo });

  /** The chosen tab: a group of programmes, of which one is shown, or a single programme. */
  const group = programs.find(({ isChecked }) => isChecked);
  const program = chosenProgram(programs);
  const shownKey = useRef<string>(undefined);
  shownKey.current = program?.key;
  const start = useWrite(
    async (launch: Launch) => {
      const keyBefore = shownKey.current;
      const showNext = await openCurretScene(launch);
      // If the user has chosen another programme meanwhile, he stays there.
      return () => shownKey.current === keyBefore && showNext();
    },
    [],
    (showNext) => showNext(),
    { name: `programme ${network.lnid}` },
  );

  const launchOf = (row: SceneProgramRow): Launch => ({ network, fromNimbo, program: row });
  const launchByKey = (key: string) => {
    const allRows = programs.flatMap((row) => [row, ...(row.subList ?? [])]);
    return launchOf(allRows.find((row) => row.key === key) ?? { key, name: '' });
  };
  useCardEvent('triggerPolicyRouter', () => askForPolicies(launchByKey(policyRoute.key))());
  useCardEvent('triggerShowIptv', () =>
    askBeforeSetUp('sceneApply.iptvCheckText', () => start.run(launchByKey(iptv.key)))(),
  );

  const areCamerasOff = group?.key === cctv.key && group.isOpen === false;
  // "base" stands for the network itself.
  const isNetwork = (!program || program.key === base.key) && !areCamerasOff;
  if (!group || isNetwork) {
    return (
      <NetworkView {...{ network, fromNimbo, tools, rating, asksForScene }}>
        <NetworkPlan toolbox={toolbox} />
        {overlay}
      </NetworkView>
    );
  }
  return (
    <>
      <ProgramView
        {...{ toolbox, group, program, areCamerasOff, tools }}
        onStart={(row) => start.run(launchOf(row))}
        isStarting={start.isBusy}
      />
      {overlay}
    </>
  );
}
