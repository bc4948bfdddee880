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
  /** The page was opened to confirm the recognised device. */
  isAsked?: boolean;
  isReadOnly: boolean;
  onMarked: () => void;
};

const UNKNOWN = 'weizhi';

/** The device on the port, as it was recognised or as the user marked it. */
export function LinkedKind({ device, port, isAsked = false, isReadOnly, onMarked }: Props) {
  const t = I18n.t;
  const { network } = device;
  const recognised = isAsked && port.needToCheck ? recognisedKind(port) : undefined;
  const [isOpen, setOpen] = useState(isAsked);
  const [marked, setMarked] = useState<string>();
  const [chosen, setChosen] = useState(recognised);
  const kind = marked ?? port.deviceType;
  const { base, noteTry } = useFormBaseline(chosen, kind);
  const kinds = useClientKinds(network);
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
      setMarked(deviceType);
      toast.showCenterTips(t('switch.linkMarked'));
    },
  );
  const isKnown = !!kind && kind !== UNKNOWN;
  const shown = isKnown ? deviceLinkType(kind) : undefined;
  return (
    <>
      <Row
        title={listed((port.linkDevArray ?? []).map(getDeviceName)) || t('switch.connDev')}
        icon={shown?.deviceIconName}
        value={shown?.deviceName ?? t(isReadOnly ? 'common.unknow' : 'switch.connTypeSet')}
        disabled={write.isBusy}
        onPress={
          isReadOnly
            ? undefined
            : () => {
                setChosen(kind);
                setOpen(true);
              }
        }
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
                      chosen={deviceType === chosen}
                      onPress={() => setChosen(deviceType)}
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
                  if (chosen && (chosen !== base || port.needToCheck)) write.run(chosen);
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
