/*
 * Ends the setup of one bridge and leads on to the next. It looks the new bridge up in the stored
 * projects and compares the linked ones from `wdsList` with them. What is missing there decides
 * the text, the list and which button stands out. Both buttons and both ways back go through
 * `showGroup`.
 */
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { ResultHeader } from '#/components/screen/ResultHeader';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { navigate, type ScreenProps, useBackButton } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { BridgeFacts } from '../projects/BridgeFacts';
import { NoProject } from '../projects/NoProject';
import { nbDbGetDevice } from '../projects/nbDb';
import { bridgeName } from '../projects/oneBridge';
import { LinkedRow } from './LinkedRow';

/** Closes all steps. */
const showGroup = () => {
  // The order counts: the project's page comes first, so that the group's page is the one left
  // showing.
  navigate('NetBrideProjectDetail');
  navigate('NetBrideGroupDetail');
};

/**
 * Says that a wireless bridge is set up, and lists the linked ones that are still to be added. The user can add the
 * next one.
 */
export default function NetBrideConfigSuccess({ route }: ScreenProps<'NetBrideConfigSuccess'>) {
  const t = I18n.t;
  const { mac = '', wdsList = [] } = route.params ?? {};
  const bridge = nbDbGetDevice(null, null, mac);
  // The hooks stand before the early return below, because React needs the same hooks in each
  // render, with or without a stored bridge.
  useBackButton(showGroup);
  useHeader({ title: t('netBridgeMng.scanLead'), subtitle: bridge?.groupName, onBack: showGroup });
  if (!bridge) return <NoProject />;

  // With two linked bridges of which one is stored, one is left: it is listed, and adding the next
  // becomes the primary action. With none left, finishing is primary.
  const missingPeers = wdsList.filter((peer) => !nbDbGetDevice(null, null, peer.mac));
  // Leaves the finished steps before scanning, so the scan page opens from the group's page.
  const addNext = () => {
    showGroup();
    navigate('ScanCode');
  };
  const doneButton = (
    <Button key="done" type={missingPeers.length ? undefined : 'primary'} onPress={showGroup}>
      {t('common.complete')}
    </Button>
  );
  const nextButton = (
    <Button key="next" type={missingPeers.length ? 'primary' : undefined} onPress={addNext}>
      {t('netBridgeMng.nextBridge')}
    </Button>
  );
  // The primary button comes last in both cases. The keys let React tell the two apart when they
  // change places.
  return (
    <Screen foot={missingPeers.length ? [doneButton, nextButton] : [nextButton, doneButton]}>
      <ResultHeader
        tone="success"
        title={t('netBridgeMng.bridgeIsSetUp', { name: bridgeName(bridge) })}
        text={t(missingPeers.length ? 'netBridgeMng.othersWait' : 'netBridgeMng.linkComplete')}
      />
      {missingPeers.length ? (
        <Rows title={t('netBridgeMng.stillToAdd')}>
          {missingPeers.map((peer) => (
            <LinkedRow key={peer.mac} peer={peer} deviceType={bridge.deviceType} />
          ))}
        </Rows>
      ) : null}
      <BridgeFacts bridge={bridge} />
    </Screen>
  );
}
