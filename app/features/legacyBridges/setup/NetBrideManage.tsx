/*
 * Takes a scanned bridge and decides how its setup goes on. A bridge without a record is examined
 * over a connection, and its role and firmware choose the next step. A bridge with a record isn't
 * contacted; the user is led to where it belongs, after its own project and group have been made
 * the current ones.
 */
import { useState } from 'react';
import { Button } from '#/components/kit/Button';
import { Notice } from '#/components/screen/Notice';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { useWrite } from '#/core/changes/useWrite';
import { navigate, push, replace } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { getWifiName } from '#/services/device/bridges/bridgeRecords';
import { chooseGroup, chooseProject } from '../projects/currentProject';
import { nbDbGetDevice } from '../projects/nbDb';
import { useOlderBridge } from '../projects/olderBridge';
import { bridgeName } from '../projects/oneBridge';
import { examine, isOddOne } from './findNext';
import { openLinkStep } from './openLinkStep';
import { SetupHead, type StepProps, setupStep } from './setupStep';

/**
 * Connects to a scanned wireless bridge, and opens the next step of its setup. Warns first if its role doesn't fit the
 * group.
 */
function Connect({ bridge, project, group }: StepProps) {
  const t = I18n.t;
  const runAtBridge = useOlderBridge(bridge, { staysOnCancel: true });
  // Set by useWrite when connecting fails, and shown as a notice above the details.
  const [fault, setFault] = useState<string>();
  const connect = useWrite(
    () => runAtBridge(examine),
    [],
    ({ role, hasFirmware }) => {
      // The records are counted without this bridge, as it has none yet. With no AP and one CPE in
      // the group, another CPE gets the warning; in an empty group it goes straight on. Role and
      // firmware are passed along, so the warning needn't ask the bridge again.
      if (isOddOne(project.lnid, group.groupId, role)) push('NetBrideConfigWarn', { ...bridge, role, hasFirmware });
      else openLinkStep(bridge, hasFirmware);
    },
    { setFault },
  );
  return (
    <Screen
      top={<SetupHead step={0} />}
      foot={
        <Button type="primary" loading={connect.isBusy} onPress={() => connect.run()}>
          {t('netBridgeMng.connectIt')}
        </Button>
      }
    >
      {fault ? <Notice tone="danger" text={fault} /> : null}
      <Rows note={t('netBridgeMng.joinItsWifi')}>
        <Row icon="wifi" title="Wi-Fi" value={getWifiName(bridge.mac)} />
      </Rows>
      <Rows>
        <Row title={t('netBridgeMng.model')} value={bridge.deviceType} />
        <Row title={t('netBridgeMng.serial')} value={bridge.sn} />
        <Row title={t('netBridgeMng.groupName')} value={group.groupName} />
      </Rows>
    </Screen>
  );
}

/** Says that a scanned wireless bridge is in a project already, and leads to the project or the bridge. */
function AddedBridge({ bridge }: { bridge: NonNullable<ReturnType<typeof nbDbGetDevice>> }) {
  const t = I18n.t;
  const { mac, networkName, groupName } = bridge;
  // The record carries the ids of both its project and its group. They are chosen before the
  // navigation, because a screen that uses the current project would otherwise open with the one
  // that the scan began in.
  const choose = () => {
    chooseProject(bridge);
    chooseGroup(bridge);
  };
  const openProject = () => {
    choose();
    navigate('NetBrideProjectDetail');
  };
  const openBridge = () => {
    choose();
    // Takes the place of this step, so that going back from the bridge doesn't return to the
    // notice.
    replace('NetBrideDetail', { mac });
  };
  return (
    <Screen
      foot={[
        <Button key="project" onPress={openProject}>
          {t('netBridgeMng.toItsProject')}
        </Button>,
        <Button key="bridge" type="primary" onPress={openBridge}>
          {t('netBridgeMng.openBridge')}
        </Button>,
      ]}
    >
      <Notice tone="primary" text={t('netBridgeMng.alreadyAdded')} />
      <Rows>
        <Row icon="bridge" title={bridgeName(bridge)} note={`${networkName} | ${groupName}`} />
      </Rows>
    </Screen>
  );
}

export default setupStep((step: StepProps) => {
  // Passes just the MAC, since the bridge may be recorded under another project or group than the
  // current one.
  const addedBridge = nbDbGetDevice(null, null, step.bridge.mac);
  // Connect uses hooks that AddedBridge doesn't. As separate components, each keeps its own fixed
  // order of hooks.
  return addedBridge ? <AddedBridge bridge={addedBridge} /> : <Connect {...step} />;
});
