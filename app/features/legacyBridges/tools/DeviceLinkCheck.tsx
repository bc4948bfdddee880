import { useEffect, useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Empty } from '#/components/screen/Empty';
import { Notice } from '#/components/screen/Notice';
import { ResultHeader } from '#/components/screen/ResultHeader';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { useWrite } from '#/core/changes/useWrite';
import type { StopFlag } from '#/core/helpers/time';
import type { ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
import { useCurrentProject } from '../projects/currentProject';
import { NoProject } from '../projects/NoProject';
import { nbDbGetGroupsByProject, nbDbgetDeviceByProjectId } from '../projects/nbDb';
import { atOlderBridge } from '../projects/olderBridge';
import { bridgeName, endName, shownAddress } from '../projects/oneBridge';
import { Answer } from './Answer';
import { checkLinks, isUnable, type LinkMark, type Target, targetsOf } from './checkLinks';
import { isLocked } from './isLocked';
import { joinOneOf } from './joinOneOf';
import { pingFrom } from './pingFrom';

/**
 * Tests whether all wireless bridges and cameras of a project answer, or with `isCheckLink` only those of the current
 * group. One of the bridges pings them.
 */
export default function DeviceLinkCheck({ route }: ScreenProps<'DeviceLinkCheck'>) {
  const t = I18n.t;
  const isCheckLink = !!route.params?.isCheckLink;
  const { project, group } = useCurrentProject();
  useHeader({
    title: t(isCheckLink ? 'netBridgeMng.testThisLink' : 'netBridgeMng.linkTest'),
    subtitle: isCheckLink ? group?.groupName : project?.networkName,
  });
  const [marks, setMarks] = useState<Record<string, LinkMark>>({});
  const [silentTargets, setSilentTargets] = useState<Target[]>();
  // Stops the test when the page closes.
  const [stopFlag] = useState<StopFlag>({ stop: false });
  useEffect(() => {
    stopFlag.stop = false;
    return () => {
      stopFlag.stop = true;
    };
  }, [stopFlag]);

  const groups = (isCheckLink ? [group] : nbDbGetGroupsByProject(project?.lnid)).flatMap((otherGroup) => {
    const bridges = nbDbgetDeviceByProjectId(project?.lnid, otherGroup?.groupId);
    return otherGroup && bridges.length ? [{ ...otherGroup, bridges }] : [];
  });
  const bridges = groups.flatMap((otherGroup) => otherGroup.bridges);
  const targets = bridges.flatMap(targetsOf);
  const testableTargets = targets.filter((target) => !isUnable(target));

  const [fault, setFault] = useState<string>();
  /** Joins the Wi-Fi of one of the bridges, which then pings all others and the cameras. */
  const check = useWrite(
    async () => {
      const { mac } = await joinOneOf(bridges);
      setMarks({});
      setSilentTargets(undefined);
      return checkLinks(
        (ip) => pingFrom((work) => atOlderBridge({ mac }, work), ip),
        testableTargets,
        ({ id }, mark) => setMarks((current) => ({ ...current, [id]: mark })),
        stopFlag,
      );
    },
    [],
    setSilentTargets,
    { setFault },
  );
  if (!project || (isCheckLink && !group)) return <NoProject />;

  return (
    <Screen
      foot={
        bridges.length ? (
          <Button type="primary" disabled={!testableTargets.length} loading={check.isBusy} onPress={() => check.run()}>
            {t(check.isBusy ? 'netBridgeMng.testing2' : 'netBridgeMng.beginTest')}
          </Button>
        ) : undefined
      }
    >
      {fault ? <Notice tone="danger" text={fault} /> : null}
      {silentTargets ? (
        <Outcome
          silentTargets={silentTargets}
          hasTestedAll={testableTargets.length === targets.length}
          hasTestedBridges={targets.every((target) => target.camera || !isUnable(target))}
          hasUnlockedBridge={isCheckLink && !bridges.every(isLocked)}
        />
      ) : null}
      {testableTargets.length < targets.length ? <Notice text={t('netBridgeMng.cannotGetAddr')} /> : null}
      {bridges.length ? null : (
        <Empty icon="bridge" title={t('netBridgeMng.noBridges')} text={t('netBridgeMng.noBridgesText')} />
      )}
      {groups.map(({ groupId, groupName, bridges: groupBridges }) => (
        <Rows key={groupId} title={groupName}>
          {groupBridges.flatMap(targetsOf).map((target) => (
            <TargetRow key={target.id} target={target} mark={isUnable(target) ? 'unable' : marks[target.id]} />
          ))}
        </Rows>
      ))}
    </Screen>
  );
}

function TargetRow({ target, mark }: { target: Target; mark?: LinkMark }) {
  const { ip, camera, bridge } = target;
  return (
    <Row
      icon={camera ? 'camera1' : 'bridge'}
      title={camera ? I18n.t('netBridgeMng.camare', { camareIDEn: camera }) : bridgeName(bridge)}
      note={camera ? ip : `${endName(bridge.role)} | ${shownAddress(bridge)}`}
      right={<Answer status={mark} />}
    />
  );
}

type OutcomeProps = {
  silentTargets: Target[];
  /** Every address could be tested. */
  hasTestedAll: boolean;
  /** Every bridge could be tested, but perhaps not every camera. */
  hasTestedBridges: boolean;
  /** In the tested group, a bridge isn't locked to its peers. Not set after a test of the whole project. */
  hasUnlockedBridge: boolean;
};

/**
 * Says after the test whether all tested addresses have answered, and what to do if not. If they have, also says if
 * `hasUnlockedBridge`.
 */
function Outcome({ silentTargets, hasTestedAll, hasTestedBridges, hasUnlockedBridge }: OutcomeProps) {
  const t = I18n.t;
  if (silentTargets.length) {
    const isBridge = silentTargets.some(({ camera }) => !camera);
    const advice = isBridge
      ? t('netBridgeMng.devPingFailText')
      : sentences(hasTestedBridges && t('netBridgeMng.allBridgesAnswer'), t('netBridgeMng.camerasSilentText'));
    return (
      <ResultHeader
        tone="warning"
        title={t(isBridge ? 'netBridgeMng.devPingFail' : 'netBridgeMng.camerasSilent')}
        text={advice}
      />
    );
  }
  return (
    <ResultHeader
      tone="success"
      title={t(hasTestedAll ? 'netBridgeMng.testFinish' : 'netBridgeMng.testedAnswer')}
      note={hasUnlockedBridge ? t('netBridgeMng.devNoLock') : undefined}
    />
  );
}
