/*
 * Step two of setting up a bridge. The outer component reads the bridge's present address, and
 * `AddressStep` starts its edits from that. The address and the cameras live in its state until
 * the button passes them on, together with the bridge, as parameters of the next step.
 */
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
import { BridgeAddressForm } from './BridgeAddressForm';
import type { LinkedBridge } from './SetupBridge';
import { type BridgeAddress, isGoodAddress, isSameAddress, readAddress } from './settings';
import { SetupHead, type StepProps, setupStep } from './setupStep';

/** Asks for a new bridge's address and its cameras. Nothing is written yet. */
export default setupStep(({ visit, bridge }: StepProps<LinkedBridge>) => {
  const runAtBridge = useOlderBridge(bridge);
  const query = useRead(['address of an older bridge', visit], () => runAtBridge(readAddress));
  return (
    <ReadingScreen query={query} failure={I18n.t('netBridgeMng.failedObtainDeviceNetworkConfiguration')}>
      {(address) => <AddressStep bridge={bridge} currentAddress={address} />}
    </ReadingScreen>
  );
});

/**
 * Edits the address of a new wireless bridge and the list of its cameras, and leads on to the next step of its setup.
 * Nothing is written yet.
 */
function AddressStep({ bridge, currentAddress }: { bridge: LinkedBridge; currentAddress: BridgeAddress }) {
  const t = I18n.t;
  // Takes the address that was read as its starting value only. `currentAddress` remains the
  // measure of whether the user has changed anything.
  const [address, setAddress] = useState(currentAddress);
  // The camera page gets `setCameras` as `reFreshConfig`, so saving there updates the list and the
  // count here.
  const [validCameraIP, setCameras] = useState<string[]>([]);
  // An address that is left as it was read may go on even if `isGoodAddress` would refuse it. Only
  // a changed one has to pass, and changing it back enables the button again.
  const isAddressChanged = !isSameAddress(address, currentAddress);
  // Spreading `bridge` keeps what earlier steps have collected, as the next step gets its data
  // from these parameters.
  const openNextStep = () => push('NetBrideConfigNext', { ...bridge, address, validCameraIP });
  return (
    <Screen
      top={<SetupHead step={2} />}
      foot={
        <Button type="primary" disabled={isAddressChanged && !isGoodAddress(address)} onPress={openNextStep}>
          {t('common.next')}
        </Button>
      }
    >
      <BridgeAddressForm value={address} onChange={setAddress} />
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
