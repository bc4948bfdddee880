import { useRef, useState } from 'react';
import { Keyboard } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { askToConfirm } from '#/components/overlay/askToConfirm';
import { Screen } from '#/components/screen/Screen';
import { StepHead } from '#/components/screen/StepHead';
import { useWrite } from '#/core/changes/useWrite';
import { goBackToPage } from '#/core/helpers/goBack';
import { refreshFinDevice, refreshTunnelDiscovery } from '#/core/helpers/refreshScreens';
import { showToast } from '#/core/helpers/toast';
import { back, useBackButton } from '#/core/navigation';
import { overlays } from '#/core/overlays';
import { I18n } from '#/core/text/I18n';
import { checkProjectConfigValid } from '#/model/create/checkProjectConfigValid';
import { findRecord } from '#/model/create/newProject';
import type { SceneListEntry } from '#/model/scene/sceneTables';
import { checkWanLines } from '#/model/wan/checkWanLines';
import { egressOf } from '#/model/wan/gatewayLines';
import { lossesOf, readPortsOnSite, usedByLines } from '#/model/wan/nextPorts';
import type { Created, Discovered } from '../routes';
import { CreationRun } from './CreationRun';
import type { Plan } from './creationSession';
import { hostOf } from './DiscoveryPage';
import { InternetLines } from './InternetLines';
import { JoinAgain } from './JoinAgain';
import { canLearn, learnAccount } from './learnAccount';
import { linesInUse } from './lines';
import { askUnlessStored, useNotStored } from './NotStored';
import { ProjectForm } from './ProjectForm';
import { type Attempt, useCreation } from './useCreation';
import { useEntries } from './useEntries';
import { wizardSteps } from './wizardSteps';

const OWN_SCENE = 'COMMON';

/** How the ways of creating a network differ. */
export type CreationWay = {
  /** The kind of place that is preselected. Without it, the user has to choose. */
  usualScene?: SceneListEntry;
  /** A place that is none of the known kinds gets a name. */
  hasAlias?: boolean;
  /** The names of the steps open their pages. */
  hasStepButtons?: boolean;
  /** Internet lines may carry a VLAN tag. */
  hasTags?: boolean;
};

type Props = {
  foundDevices: Discovered;
  way?: CreationWay;
  /** The main device's address if the phone is elsewhere. Its line then keeps its type. */
  mainDeviceUrl?: string;
  onCreated: (created: Created) => void;
};

/** Opens the search for devices again: they have another password since they were found. */
const searchAgain = (isFromAfar: boolean) => {
  if (isFromAfar) refreshTunnelDiscovery();
  else refreshFinDevice();
  back();
};

/** Returns the buttons below a try: after a failure, the user can search again, or change his entries and try again. */
const buttonsOf = ({ phase, revise, goOn }: Attempt, isFromAfar: boolean) => {
  if (phase === 'running') return undefined;
  if (phase === 'passwordChanged') {
    return (
      <Button type="primary" onPress={() => searchAgain(isFromAfar)}>
        {I18n.t('createNet2.discoverAgain')}
      </Button>
    );
  }
  return [
    <Button key="change" onPress={revise}>
      {I18n.t('createNet2.changeEntries')}
    </Button>,
    <Button key="again" type="primary" onPress={goOn}>
      {I18n.t('common.retry')}
    </Button>,
  ];
};

/** Further lines take ports that other devices may use. If so, the user has to agree before `create` runs. */
const useCreationWithMoreLines = (
  { networkData, kestroSid, mainDevice }: Discovered,
  create: (newPlan: Plan) => void,
) =>
  useWrite(
    async (newPlan: Plan) => {
      const { host, sid } = egressOf(networkData, networkData.kestroUserToken || kestroSid, mainDevice);
      const ports = await readPortsOnSite(host, sid).catch(() => []);
      return { newPlan, lossTexts: lossesOf(usedByLines(ports, newPlan.request.currentRoute)) };
    },
    [],
    ({ newPlan, lossTexts }) => askToConfirm(lossTexts.join('\n\n'), () => create(newPlan)),
  );

/**
 * Asks for the name, password and kind of a new project, then for its Internet connections, and creates it on the
 * devices that were found. Shows the progress meanwhile; after a failure the user can try again or change his entries.
 * `way`: what differs between the wizards that use this page.
 */
export function CreationPage({ foundDevices, way = {}, mainDeviceUrl, onCreated }: Props) {
  const t = I18n.t;
  const { networkData, ssidName } = foundDevices;
  const { isNeedConfigNetwork: hasLines, networkToJoin, wan } = networkData;
  const isFromAfar = !!mainDeviceUrl;
  const isFixed = !!networkToJoin?.isFixed;
  const [isAtLines, setAtLines] = useState(false);
  const { entries, setEntries, lines, setLines, noteProject } = useEntries(foundDevices, isFromAfar, way.usualScene);
  const [invalidField, setInvalidField] = useState<ReturnType<typeof checkProjectConfigValid>>();
  const [areLinesChecked, setLinesChecked] = useState(false);
  const toastId = useRef(0);
  const { networkId, isBusy, create, attempt } = useCreation(foundDevices, lines.isRouter, mainDeviceUrl, onCreated);
  const createWithMoreLines = useCreationWithMoreLines(foundDevices, create);
  const isNotStored = useNotStored(networkId);

  const onBack = () => {
    if (isBusy) return;
    if (attempt?.isConfigured) askUnlessStored(isNotStored, () => goBackToPage(undefined, 'HomeTabs'));
    else if (attempt) attempt.revise();
    else if (isAtLines) setAtLines(false);
    else back();
  };
  useHeader({ title: t('createNet3.addNewProject'), subtitle: hostOf(mainDeviceUrl), noBack: isBusy, onBack });
  useBackButton(onBack);

  const { name, password, scene, alias } = entries;
  const sceneKey = scene?.nimboKey ?? '';
  const hasAlias = !!way.hasAlias && sceneKey === OWN_SCENE;
  const isSupportWanTag = !!way.hasTags && !lines.isRouter && wan?.wanTagSkill === true;

  /** Checks the name, the password and the kind of the project, and shows what is wrong. */
  const checkEntries = () => {
    if (isFixed) return true;
    const validity = checkProjectConfigValid(name, password, sceneKey, alias, networkId);
    setInvalidField(validity.isValid ? undefined : validity);
    return validity.isValid;
  };
  const checkLines = () => {
    // From afar, a line that the user hasn't edited stays as it is on the device.
    const isKept = (line: string) => isFromAfar && !lines.entered[line];
    const request = { wanConfigMap: lines.entered, isSupportWanTag };
    return checkWanLines(linesInUse(lines), request, wan?.wanConfig, isKept);
  };
  const planOf = (isNeedConfigNet: boolean): Plan => ({
    scene: sceneKey,
    alias: hasAlias ? alias : '',
    request: {
      networkName: name,
      networkMgrPwd: password,
      wanConfigMap: lines.entered,
      wanRouteList: lines.options,
      currentRoute: linesInUse(lines).length,
      isNeedConfigNet,
      isSupportWanTag,
    },
  });
  const goOn = () => {
    Keyboard.dismiss();
    overlays.close(toastId.current);
    if (!checkEntries()) return;
    if (hasLines && !isAtLines) return setAtLines(true);
    setLinesChecked(true);
    const linesCheck = hasLines ? checkLines() : undefined;
    if (linesCheck && !linesCheck.isValid) {
      toastId.current = showToast({ kind: 'toast', text: linesCheck.msg, position: 'center', duration: 5000 });
      return;
    }
    // Unchanged lines are sent, too, if an earlier try may have set others.
    const newPlan = planOf(!!linesCheck && (linesCheck.isConfigChange || !!networkData.hasSetLines));
    if (!networkToJoin) noteProject(networkId);
    const hasMoreLines = !lines.isRouter && newPlan.request.currentRoute > (wan?.wanConfig?.length ?? 1);
    if (hasMoreLines) createWithMoreLines.run(newPlan);
    else create(newPlan);
  };

  const openProject = () => setAtLines(false);
  const openLines = () => {
    Keyboard.dismiss();
    if (isAtLines || checkEntries()) setAtLines(true);
  };
  const steps = (
    <StepHead
      steps={wizardSteps(hasLines, !isFixed)}
      step={hasLines && (isAtLines || attempt) ? 1 : 0}
      openers={way.hasStepButtons && hasLines && !attempt ? [openProject, openLines] : undefined}
    />
  );
  if (attempt?.phase === 'offWifi') {
    const skip = attempt.isConfigured ? attempt.skipCheck : undefined;
    return <JoinAgain top={steps} ssidName={ssidName} onJoined={attempt.goOn} onSkip={skip} />;
  }
  if (attempt) {
    return (
      <Screen top={steps} foot={buttonsOf(attempt, isFromAfar)}>
        <CreationRun {...attempt.progress} isFromAfar={isFromAfar} fault={attempt.fault} />
      </Screen>
    );
  }
  return (
    <Screen
      top={steps}
      isLocked={createWithMoreLines.isBusy}
      foot={
        <Button type="primary" loading={createWithMoreLines.isBusy} onPress={goOn}>
          {t(hasLines && !isAtLines ? 'common.next' : 'netBridgeMng.create')}
        </Button>
      }
    >
      {isAtLines ? (
        <InternetLines
          lines={lines}
          isSupportWanTag={isSupportWanTag}
          isFromAfar={isFromAfar}
          isChecked={areLinesChecked}
          onChange={setLines}
          onLearn={canLearn(networkData) ? () => learnAccount(foundDevices) : undefined}
        />
      ) : (
        <ProjectForm
          entries={entries}
          onChange={(changes) => setEntries((current) => ({ ...current, ...changes }))}
          invalidField={invalidField}
          onErrorSettled={() => setInvalidField(undefined)}
          networkToJoin={networkToJoin}
          isInCloud={!!findRecord(networkId)?.nimboGroupId}
          hasAlias={hasAlias}
        />
      )}
    </Screen>
  );
}
