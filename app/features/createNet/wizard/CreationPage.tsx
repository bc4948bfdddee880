import { useRef, useState } from 'react';
import { Keyboard } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { askToConfirm } from '#/components/overlay/askToConfirm';
import { ListPickerModal } from '#/components/overlay/ListPickerModal';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { Notice } from '#/components/screen/Notice';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { StepHead } from '#/components/screen/StepHead';
import { useWrite } from '#/core/changes/useWrite';
import { goBackToPage } from '#/core/helpers/goBack';
import { refreshFinDevice, refreshTunnelDiscovery } from '#/core/helpers/refreshScreens';
import { showToast } from '#/core/helpers/toast';
import { back, useBackButton } from '#/core/navigation';
import { overlays } from '#/core/overlays';
import { I18n } from '#/core/text/I18n';
import { useSinglePress } from '#/core/useSinglePress';
import { checkProjectConfigValid } from '#/model/create/checkProjectConfigValid';
import { findRecord } from '#/model/create/newProject';
import { allSceneList, type SceneListEntry } from '#/model/scene/sceneTables';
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
import { firstLines, linesInUse } from './lines';
import { askUnlessStored, useNotStored } from './NotStored';
import { useCreation } from './useCreation';
import { wizardSteps } from './wizardSteps';

const OWN_SCENE = 'COMMON';

/** How the ways of creating a network differ. */
export type CreationWay = {
  /** The kind of place that is preselected. Without it, the user has to choose. */
  usualScene?: SceneListEntry;
  /** A place that is none of the known kinds gets a name. */
  hasAlias?: boolean;
  /** Internet lines may carry a VLAN tag. */
  hasTags?: boolean;
};

type Props = {
  found: Discovered;
  way?: CreationWay;
  /** The main device's address if the phone is elsewhere. Its line then keeps its type. */
  mainDeviceUrl?: string;
  onCreated: (created: Created) => void;
};

/** Asks for the name and Internet lines of a new project, and creates it. */
export function CreationPage({ found, way = {}, mainDeviceUrl, onCreated }: Props) {
  const t = I18n.t;
  const { networkData, ssidName, kestroSid, mainDevice } = found;
  const { isNeedConfigNetwork: hasLines, networkToJoin, wan } = networkData;
  const isFromAfar = !!mainDeviceUrl;
  const isFixed = !!networkToJoin?.isFixed;
  const [isAtLines, setAtLines] = useState(false);
  const [name, setName] = useState(networkToJoin?.networkName ?? '');
  const [password, setPassword] = useState(networkToJoin?.networkMgrPwd ?? '');
  const begunScene = allSceneList.find(({ nimboKey }) => nimboKey === networkToJoin?.placeDue?.scene);
  const [scene, setScene] = useState(isFixed ? undefined : (begunScene ?? way.usualScene));
  const [alias, setAlias] = useState(networkToJoin?.placeDue?.alias ?? '');
  const [isChoosing, setChoosing] = useState(false);
  const [wrong, setWrong] = useState<ReturnType<typeof checkProjectConfigValid>>();
  const errorOf = (field: string) => (wrong?.field === field ? wrong.msg : undefined);
  const toastId = useRef(0);
  const [lines, setLines] = useState(() => firstLines(networkData, isFromAfar));
  const { networkId, creation, fault, plan, isOffWifi, isPasswordChanged, revise, run, isConfigured } = useCreation(
    found,
    lines.isRouter,
    mainDeviceUrl,
    onCreated,
  );
  const { isBusy } = creation;
  const isNotStored = useNotStored(networkId);
  /** An earlier try has brought the project to the cloud. Its name and kind are changed on its page. */
  const isInCloud = !!findRecord(networkId)?.nimboGroupId;

  const onBack = () => {
    if (isBusy) return;
    if (plan && isConfigured) askUnlessStored(isNotStored, () => goBackToPage(undefined, 'HomeTabs'));
    else if (plan) revise();
    else if (isAtLines) setAtLines(false);
    else back();
  };
  useHeader({ title: t('createNet3.addNewProject'), subtitle: hostOf(mainDeviceUrl), noBack: isBusy, onBack });
  useBackButton(onBack);

  const key = scene?.nimboKey ?? '';
  const hasAlias = !!way.hasAlias && key === OWN_SCENE;
  const isSupportWanTag = !!way.hasTags && !lines.isRouter && wan?.wanTagSkill === true;

  /** Further lines take ports that other devices may use. */
  const look = useWrite(
    async (wantedPlan: Plan) => {
      const { host, sid } = egressOf(networkData, networkData.kestroUserToken || kestroSid, mainDevice);
      const ports = await readPortsOnSite(host, sid).catch(() => []);
      return { wanted: wantedPlan, losses: lossesOf(usedByLines(ports, wantedPlan.request.currentRoute)) };
    },
    [],
    ({ wanted, losses }) => askToConfirm(losses.join('\n\n'), () => creation.run(wanted)),
  );

  const refuseLines = (text: string) => {
    toastId.current = showToast({ kind: 'toast', text, position: 'center', duration: 5000 });
  };
  const goOn = useSinglePress(
    () => {
      Keyboard.dismiss();
      overlays.close(toastId.current);
      if (!isFixed) {
        const checked = checkProjectConfigValid(name, password, key, alias, networkId);
        setWrong(checked.isValid ? undefined : checked);
        if (!checked.isValid) return;
      }
      if (hasLines && !isAtLines) return setAtLines(true);
      const inUse = linesInUse(lines);
      let isNeedConfigNet = false;
      if (hasLines) {
        const wanted = { wanConfigMap: lines.entered, isSupportWanTag };
        const checked = checkWanLines(inUse, wanted, wan?.wanConfig, (line) => isFromAfar && !lines.entered[line]);
        if (!checked.isValid) return refuseLines(checked.msg);
        isNeedConfigNet = checked.isConfigChange || !!networkData.hasSetLines;
      }
      const wantedPlan: Plan = {
        scene: key,
        alias: hasAlias ? alias : '',
        request: {
          networkName: name,
          networkMgrPwd: password,
          wanConfigMap: lines.entered,
          wanRouteList: lines.options,
          currentRoute: inUse.length,
          isNeedConfigNet,
          isSupportWanTag,
        },
      };
      const hasMore = !lines.isRouter && inUse.length > (wan?.wanConfig?.length ?? 1);
      (hasMore ? look : creation).run(wantedPlan);
    },
    plan ? 2 : Number(isAtLines),
  );

  const steps = <StepHead steps={wizardSteps(hasLines, !isFixed)} step={hasLines && (isAtLines || plan) ? 1 : 0} />;
  if (plan && isOffWifi && !isBusy) {
    const skip = isConfigured ? () => creation.run(plan, true) : undefined;
    return <JoinAgain top={steps} ssidName={ssidName} onJoined={() => creation.run(plan)} onSkip={skip} />;
  }
  if (plan && (isBusy || fault || isConfigured)) {
    const isStopped = !isBusy && !!fault;
    const change = (
      <Button key="change" onPress={revise}>
        {t('createNet2.changeEntries')}
      </Button>
    );
    const again = (
      <Button key="again" type="primary" onPress={() => creation.run(plan)}>
        {t('common.retry')}
      </Button>
    );
    const lookAgain = (
      <Button
        type="primary"
        onPress={() => {
          if (isFromAfar) refreshTunnelDiscovery();
          else refreshFinDevice();
          back();
        }}
      >
        {t('createNet2.discoverAgain')}
      </Button>
    );
    return (
      <Screen top={steps} foot={!isStopped ? undefined : isPasswordChanged ? lookAgain : [change, again]}>
        <CreationRun {...run} isFromAfar={isFromAfar} fault={isStopped ? fault : undefined} />
      </Screen>
    );
  }
  return (
    <Screen
      top={steps}
      isLocked={look.isBusy}
      foot={
        <Button type="primary" loading={look.isBusy} onPress={goOn}>
          {t(hasLines && !isAtLines ? 'common.next' : 'netBridgeMng.create')}
        </Button>
      }
    >
      {isAtLines ? (
        <InternetLines
          lines={lines}
          isSupportWanTag={isSupportWanTag}
          isFromAfar={isFromAfar}
          onChange={setLines}
          onLearn={canLearn(networkData) ? () => learnAccount(found) : undefined}
        />
      ) : (
        <>
          {networkToJoin ? (
            <Notice tone="primary" text={t(isFixed ? 'createNet2.joinsRouter' : 'createNet2.goesOn')} />
          ) : null}
          <Card>
            <Field label={t('createNet2.projName')} error={errorOf('name')}>
              <Input
                value={name}
                onChangeText={(text) => {
                  setName(text);
                  setWrong(undefined);
                }}
                editable={!isFixed && !isInCloud}
                placeholder={t('createNet2.needCustmoerNameLocation')}
              />
            </Field>
            {isFixed ? null : (
              <Field
                label={t('createNet2.projAdminPwd')}
                help={t('createNet2.projAdminPwdHelp')}
                error={errorOf('password')}
              >
                <Input
                  value={password}
                  onChangeText={(text) => {
                    setPassword(text);
                    setWrong(undefined);
                  }}
                  secureTextEntry
                  maxLength={31}
                  placeholder={t('createNet2.needMoreThan8')}
                />
              </Field>
            )}
          </Card>
          {isFixed ? null : (
            <Rows>
              <Row
                title={t('createNet2.projType')}
                note={errorOf('scene')}
                danger={!!errorOf('scene')}
                value={scene?.name ?? t('createNet2.clickToChoose')}
                disabled={isInCloud}
                onPress={() => {
                  Keyboard.dismiss();
                  setChoosing(true);
                }}
              />
            </Rows>
          )}
          {hasAlias ? (
            <Card>
              <Field label={t('createNet.scenarioName')} error={errorOf('alias')}>
                <Input
                  defaultValue={alias}
                  editable={!isInCloud}
                  onChangeText={(text) => setAlias(text.trim())}
                  placeholder={t('createNet.scenarioName')}
                />
              </Field>
            </Card>
          ) : null}
        </>
      )}
      <ListPickerModal
        isOpen={isChoosing}
        modalTitle={t('createNet2.projType')}
        dataList={allSceneList.map((otherScene) => otherScene.name)}
        initItem={scene?.name}
        onCloseModal={(isConfirmed, choice) => {
          setChoosing(false);
          if (!isConfirmed || !choice) return;
          setScene(allSceneList[choice.scrollIndex]);
          setWrong(undefined);
        }}
      />
    </Screen>
  );
}
