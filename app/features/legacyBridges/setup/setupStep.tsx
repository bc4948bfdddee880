import type { ComponentType } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { StepHead } from '#/components/screen/StepHead';
import { I18n } from '#/core/text/I18n';
import type { BridgeGroup, BridgeProject } from '../projects/BridgeProject';
import { useCurrentProject } from '../projects/currentProject';
import { NoProject } from '../projects/NoProject';
import { bridgeName } from '../projects/oneBridge';
import type { SetupBridge } from './SetupBridge';

export type StepProps<Bridge extends SetupBridge = SetupBridge> = {
  /** The key of the route, so that each visit reads anew. */
  visit: string;
  bridge: Bridge;
  project: BridgeProject;
  group: BridgeGroup;
};

/** Makes the screen of one step to add a bridge. Opened without a bridge, it leads to the projects. */
export const setupStep = <Bridge extends SetupBridge>(Step: ComponentType<StepProps<Bridge>>) =>
  function SetupStep({ route }: { route: { key: string; params: Bridge | undefined } }) {
    const { key: visit, params: bridge } = route;
    const { project, group } = useCurrentProject();
    useHeader({ title: I18n.t('netBridgeMng.scanLead'), subtitle: bridge && bridgeName(bridge) });
    return bridge && project && group ? <Step {...{ visit, bridge, project, group }} /> : <NoProject />;
  };

const steps = ['stepConnect', 'stepLink', 'address', 'stepDetails'];

export const SetupHead = ({ step }: { step: number }) => (
  <StepHead steps={steps.map((name) => I18n.t(`netBridgeMng.${name}`))} step={step} />
);
