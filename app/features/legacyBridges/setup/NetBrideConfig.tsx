import { useState } from 'react';
import { Button } from '#/components/kit/Button';
import { ReadingScreen } from '#/components/screen/ReadingScreen';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { navigate, push } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { useOlderBridge } from '../projects/olderBridge';
import { LineForm } from './LineForm';
import type { LinkedBridge } from './SetupBridge';
import { type BridgeLine, isGoodLine, isSameLine, readLine } from './settings';
import { SetupHead, type StepProps, setupStep } from './setupStep';

/** Asks for a new bridge's address and its cameras. Nothing is written yet. */
export default setupStep(({ visit, bridge }: StepProps<LinkedBridge>) => {
  const runAtBridge = useOlderBridge(bridge);
  const query = useRead(['address of an older bridge', visit], () => runAtBridge(readLine));
  return (
    <ReadingScreen query={query} failure={I18n.t('netBridgeMng.failedObtainDeviceNetworkConfiguration')}>
      {(line) => <AddressStep bridge={bridge} currentLine={line} />}
    </ReadingScreen>
  );
});

/**
 * Edits the address of a new wireless bridge and the list of its cameras, and leads on to the next step of its setup.
 * Nothing is written yet.
 */
function AddressStep({ bridge, currentLine }: { bridge: LinkedBridge; currentLine: BridgeLine }) {
  const t = I18n.t;
  const [line, setLine] = useState(currentLine);
  const [validCameraIP, setCameras] = useState<string[]>([]);
  const isLineChanged = !isSameLine(line, currentLine);
  const openNextStep = () => push('NetBrideConfigNext', { ...bridge, line, validCameraIP });
  return (
    <Screen
      top={<SetupHead step={2} />}
      foot={
        <Button type="primary" disabled={isLineChanged && !isGoodLine(line)} onPress={openNextStep}>
          {t('common.next')}
        </Button>
      }
    >
      <LineForm value={line} onChange={setLine} />
      <Rows note={t('netBridgeMng.cameraAddressHelp')}>
        <Row
          icon="camera1"
          title={t('netBridgeMng.downCameraIP')}
          value={validCameraIP.length}
          onPress={() => navigate('cameraIP', { validCameraIP, reFreshConfig: setCameras })}
        />
      </Rows>
    </Screen>
  );
}
