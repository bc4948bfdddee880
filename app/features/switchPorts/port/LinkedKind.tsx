import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { Button } from '#/components/kit/Button';
import { ModalSheet } from '#/components/overlay/ModalSheet';
import { SheetHead } from '#/components/overlay/SheetHead';
import { Reading } from '#/components/screen/Reading';
import { Row } from '#/components/screen/Row';
import { space } from '#/components/theme';
import { useFormBaseline } from '#/core/changes/useFormBaseline';
import { useWrite } from '#/core/changes/useWrite';
import { getDeviceName } from '#/core/helpers/deviceInfo';
import { toast } from '#/core/helpers/toast';
import { I18n } from '#/core/text/I18n';
import { listed } from '#/core/text/phrases';
import { useClientKinds } from '#/model/clients/useClientKinds';
import { markPorts } from '#/model/switch/markPorts';
import type { ShownPort } from '#/model/switch/panelRows';
import { deviceLinkType, recognisedKind } from '#/model/switch/portLinkType';
import { type SwitchInUse, trackPort } from './shownPort';

type Props = {
  device: SwitchInUse;
  port: ShownPort;
  /** The page was opened to confirm the recognised device, so the choice is open from the start. */
  isAsked?: boolean;
  isReadOnly: boolean;
  /** Called after the user's choice is saved. */
  onMarked: () => void;
};

/** How the cloud marks a device that it doesn't recognise. */
const UNKNOWN = 'weizhi';

/**
 * Shows which kind of device is on the port, as the cloud recognised it or as the user marked it. A press lets the user
 * choose another kind, unless he may only look. `isAsked`: that choice is open from the start.
 */
export function LinkedKind({ device, port, isAsked = false, isReadOnly, onMarked }: Props) {
  const t = I18n.t;
  const { network } = device;
  const [isOpen, setOpen] = useState(isAsked);
  const [markedKind, setMarkedKind] = useState<string>();
  const currentKind = markedKind ?? port.deviceType;
  const [chosenKind, setChosenKind] = useState(isAsked && port.needToCheck ? recognisedKind(port) : undefined);
  // `base`: the kind that the cloud holds. If a save fails, the cloud may hold the old or the new kind, so the user can
  // send either again.
  const { base, noteTry } = useFormBaseline(chosenKind, currentKind);
  const kinds = useClientKinds(network);
  /** Marks the port with the chosen kind of device. */
  const write = useWrite(
    async (deviceType: string) => {
      trackPort(device, t('switch.remoteNoteDev'));
      noteTry();
      await markPorts(device, [port.alias], deviceType);
      onMarked();
      return deviceType;
    },
    [],
    (deviceType) => {
      setMarkedKind(deviceType);
      toast.showCenterTips(t('switch.linkMarked'));
    },
  );
  const shownType = currentKind && currentKind !== UNKNOWN ? deviceLinkType(currentKind) : undefined;
  const open = () => {
    setChosenKind(currentKind);
    setOpen(true);
  };
  return (
    <>
      <Row
        title={listed((port.linkDevArray ?? []).map(getDeviceName)) || t('switch.connDev')}
        icon={shownType?.deviceIconName}
        value={shownType?.deviceName ?? t(isReadOnly ? 'common.unknow' : 'switch.connTypeSet')}
        disabled={write.isBusy}
        onPress={isReadOnly ? undefined : open}
      />
      <ModalSheet
        isOpen={isOpen && !isReadOnly}
        position="bottom"
        backdropPressToClose={false}
        label={t('switch.connDev')}
        onClosed={() => setOpen(false)}
      >
        {(close) => (
          <>
            <SheetHead title={t('switch.connDev')} onClose={close} />
            <ScrollView role="radiogroup" style={styles.list}>
              <Reading query={kinds} failure={t('switch.kindsUnread')}>
                {({ data = [] }) =>
                  data.map(({ deviceType, remark }) => (
                    <Row
                      key={deviceType}
                      icon={deviceLinkType(deviceType).deviceIconName}
                      title={remark || t('switch.unknowDev')}
                      chosen={deviceType === chosenKind}
                      onPress={() => setChosenKind(deviceType)}
                    />
                  ))
                }
              </Reading>
            </ScrollView>
            <View style={styles.foot}>
              <Button
                type="primary"
                onPress={() => {
                  close();
                  // A recognised kind that waits for the user's confirmation (`needToCheck`) is saved even unchanged.
                  if (chosenKind && (chosenKind !== base || port.needToCheck)) write.run(chosenKind);
                }}
              >
                {t('common.confirm')}
              </Button>
            </View>
          </>
        )}
      </ModalSheet>
    </>
  );
}

const styles = StyleSheet.create({ list: { flexGrow: 0, flexShrink: 1 }, foot: { padding: space.l } });
