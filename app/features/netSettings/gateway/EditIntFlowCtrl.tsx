import { useState } from 'react';
import { Text } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { lookOnlyNote } from '#/components/network/lookOnlyNote';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { ReadingScreen } from '#/components/screen/ReadingScreen';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { SwitchRow } from '#/components/screen/SwitchRow';
import { useWayBack } from '#/components/screen/useWayBack';
import { type } from '#/components/theme';
import { useFormBaseline } from '#/core/changes/useFormBaseline';
import { useWrite } from '#/core/changes/useWrite';
import { Constant } from '#/core/constants/Constant';
import { toast } from '#/core/helpers/toast';
import type { ScreenProps } from '#/core/navigation';
import { back } from '#/core/navigation';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { userLogConfig } from '#/core/telemetry/userLog';
import { userLogData } from '#/core/telemetry/userLogData';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { sceneProgramKeyList } from '#/model/scene/sceneTables';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { FlowControl } from '#/services/device/flowControl';
import { type Band, flowFaults, flowFormOf, isSameFlow, lineOfBand, withFlow } from './flowForm';
import { readGatewaySettings, saveGateway } from './gatewayConfig';
import { SaveFoot } from './SaveFoot';

type Props = ScreenProps<'EditIntFlowCtrl'>;
type FlowSettings = { flow: FlowControl; lineCount: number };
/** `lnid`: the network that it belongs to. */
type Programme = { lnid?: string; key?: string; isChecked?: boolean };

const headOf = ({ params }: Props['route']) => ({
  title: I18n.t('createNet.smartFlow'),
  subtitle: params.network.networkName,
});

/** Reads how fast each Internet line is, so that the gateway can share it fairly, and shows a form for it. */
export default function EditIntFlowCtrl({ route }: Props) {
  const { network, fromNimbo = false } = route.params;
  useHeader(headOf(route));
  const query = useRead<FlowSettings>(['flow', network.lnid, route.key], async () => {
    const { flowctrl, network: ports } = await readGatewaySettings({ network, fromNimbo }, ['flowctrl', 'network']);
    if (!flowctrl.tcSwitch) throw new Error(I18n.t('createNet.getFlowInfoFailed'));
    return { flow: flowctrl, lineCount: ports.wan?.length || 1 };
  });
  return (
    <ReadingScreen query={query} failure={I18n.t('createNet.canNotGetFlow')}>
      {(settings) => <FlowForm route={route} settings={settings} />}
    </ReadingScreen>
  );
}

/** Shows on the network's page whether its gateway shares the lines fairly. */
const showOnNetworkPage = ({ lnid }: NetworkRecord, isOpen: boolean) => {
  const { key } = sceneProgramKeyList.smartFlowControl;
  const programmes = store.getState().internet.smartSceneArray as Programme[];
  const changedProgrammes = programmes.map((programme) =>
    programme.lnid === lnid && programme.key === key && programme.isChecked ? { ...programme, isOpen } : programme,
  );
  store.dispatch(appActions.setSmartSceneArray(changedProgrammes));
};

/**
 * Shows a form for the speed of each Internet line, so that the gateway can share it fairly between clients. The user
 * can also switch the sharing off.
 */
function FlowForm({ route, settings }: { route: Props['route']; settings: FlowSettings }) {
  const t = I18n.t;
  const { network, fromNimbo = false, isFromScene, refresh } = route.params;
  const [{ flow, lineCount }] = useState(() => structuredClone(settings));
  const [form, setForm] = useState(() => flowFormOf(flow, lineCount));
  const [isChecked, setChecked] = useState(false);
  const [before] = useState(form);
  // `base`: what the gateway may have now, also after a save without an answer.
  const { base, noteTry } = useFormBaseline(form, before);
  const { isOn, bands } = form;
  const faults = flowFaults(form);
  const change = (index: number, fields: Partial<Band>) =>
    setForm({ isOn, bands: bands.map((band, position) => (position === index ? { ...band, ...fields } : band)) });

  const [fault, setFault] = useState<string>();
  /**
   * Sends the speeds of the Internet lines to the gateway, and whether it shares them fairly between clients. Then
   * tells the page that opened this one whether that is on, and closes the form.
   */
  const save = useWrite(
    async () => {
      noteTry();
      trackEvent(eventRecords.evChangeFlowCtrl, undefined, { network, fromNimbo });
      const { toolBox } = userLogData;
      userLogConfig(toolBox, toolBox.flowCtrlFinish, network.nimboGroupId, network.lnid);
      const savedFlow: FlowControl = {};
      /** Writes the form into the gateway's current settings, and keeps a copy of them. */
      const flowctrl = (current: FlowControl) => {
        withFlow(current, form, flow, base);
        Object.assign(savedFlow, current);
      };
      await saveGateway({ network, fromNimbo }, { flowctrl });
      // If this user has left the switch alone, a colleague's change of it stays.
      const isOn = savedFlow.tcSwitch === 'on';
      refresh?.(isOn, savedFlow);
      if (Constant.isIntlVersion()) showOnNetworkPage(network, isOn);
    },
    [],
    () => {
      toast.success(t('createNet.takeEffectOneMin'));
      back(route);
    },
    { setFault },
  );
  const lookOnly = lookOnlyNote(network, fromNimbo);
  const isChanged = !isSameFlow(form, base);
  useHeader({ ...headOf(route), onBack: useWayBack(route, isChanged && !lookOnly && !save.isBusy) });

  const onSave = () => {
    setChecked(true);
    if (!faults.some(({ downloadBand, uploadBand }) => downloadBand || uploadBand)) save.run();
  };
  return (
    <Screen
      isLocked={save.isBusy}
      isReadOnly={!!lookOnly}
      foot={
        lookOnly ?? (
          <SaveFoot
            fault={fault}
            note={base.isOn && !isOn ? t('sceneApply.closeFlowText') : undefined}
            isBusy={save.isBusy}
            disabled={!isChanged}
            onSave={onSave}
          />
        )
      }
    >
      <Rows note={t(isFromScene ? 'createNet.openFlowTip1' : 'createNet.openFlowTip')}>
        <SwitchRow title={t('createNet.openSmartFlow')} value={isOn} onChange={(isOn) => setForm({ isOn, bands })} />
      </Rows>
      {isOn ? (
        <>
          {bands.map((band, index) => (
            <Card key={band.ifname} title={t('createNet.externalLineInfo', { wan: lineOfBand(band) })}>
              <Field label={t('createNet.down')} error={isChecked ? faults[index]?.downloadBand : undefined}>
                <Input
                  value={band.downloadBand}
                  onChangeText={(downloadBand) => change(index, { downloadBand })}
                  placeholder={t('createNet.input1_10000')}
                  keyboardType="number-pad"
                  maxLength={5}
                  unit="Mbps"
                />
              </Field>
              <Field label={t('createNet.up')} error={isChecked ? faults[index]?.uploadBand : undefined}>
                <Input
                  value={band.uploadBand}
                  onChangeText={(uploadBand) => change(index, { uploadBand })}
                  placeholder={t('createNet.input1_10000')}
                  keyboardType="number-pad"
                  maxLength={5}
                  unit="Mbps"
                />
              </Field>
            </Card>
          ))}
          <Text style={type.note}>{t('createNet.speedTip')}</Text>
        </>
      ) : null}
    </Screen>
  );
}
