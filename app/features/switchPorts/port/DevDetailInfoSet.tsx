import { useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { askToConfirm } from '#/components/overlay/askToConfirm';
import { ListPickerModal } from '#/components/overlay/ListPickerModal';
import { refuse } from '#/components/overlay/refuse';
import { ReadingScreen } from '#/components/screen/ReadingScreen';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { SwitchRow } from '#/components/screen/SwitchRow';
import { useWayBack } from '#/components/screen/useWayBack';
import { lostWifis } from '#/components/switch/lostWifis';
import { latestOf } from '#/components/switch/panel';
import { reportSwitchChange, showPort, showVlans, tellIfUnreachable } from '#/components/switch/switchPage';
import { useVlans } from '#/components/switch/useVlans';
import { AlreadyTold } from '#/core/changes/AlreadyTold';
import { useWrite } from '#/core/changes/useWrite';
import { withTimeout } from '#/core/helpers/time';
import { toast } from '#/core/helpers/toast';
import { back, type ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { I18n } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
import { queryClient, useRead } from '#/core/useRead';
import { askWithRisk } from '#/features/upgrade';
import type { ShownPort } from '#/model/switch/panelRows';
import {
  changesOf,
  faultOfPermitted,
  formOf,
  type PortChange,
  type PortForm,
  portRateText,
  ratesOf,
} from '#/model/switch/portForm';
import { portTitle } from '#/model/switch/portPlace';
import { hasPower, isLayer3Port, isLinked } from '#/model/switch/portState';
import { readPort } from '#/model/switch/readPort';
import { savePort } from '#/model/switch/savePort';
import type { SwitchPort } from '#/services/switch/SwitchPort';
import { beforeNextSave } from './beforeNextSave';
import { toShownPort, trackPort } from './shownPort';
import { VlanSettings } from './VlanSettings';

const READ_BACK_TIMEOUT_MS = 25000;

type Props = ScreenProps<'DevDetailInfoSet'>;

/** Returns the texts at the top of the screen. */
const headOf = ({ params: { selAliasData: port } }: Props['route']) => ({
  title: I18n.t('switch.portConfigTip'),
  subtitle: portTitle(port),
});

/**
 * The form for the settings of one port: on or off, power, speed, VLANs. It opens once the port's present settings are
 * read. If the switch can't be reached on site, the user is told why.
 */
export default function DevDetailInfoSet({ route }: Props) {
  const { item, selAliasData: port } = route.params;
  useHeader(headOf(route));
  // The panel lacks some of the settings, and may be old.
  const key = ['portSettings', item.serialNumber, route.key];
  const query = useRead(key, () =>
    readPort(route.params, port).catch((error) => {
      // Leads away only from a form that can't open. It is read again whenever the user returns to it.
      if (!queryClient.getQueryData(key)) void tellIfUnreachable(route.params, error);
      throw error;
    }),
  );
  return (
    <ReadingScreen query={query}>{(settings) => <PortSettings route={route} settings={settings} />}</ReadingScreen>
  );
}

/**
 * Returns a warning if the change may cut connections through the port, else undefined. `changes`: which settings the
 * user has changed.
 */
const riskOf = (port: ShownPort, changes: PortChange, after: PortForm): string | undefined => {
  if (port.uplink && (changes.vlan || changes.rate)) return I18n.t('switch.swConnBoktaTip1');
  if (changes.enable && !after.enable && isLinked(port)) return I18n.t('switch.portOffTip');
  const isInUse = port.linkDevMacArray ? port.linkDevMacArray.length > 0 : isLinked(port);
  return changes.vlan && isInUse ? I18n.t('switch.swConnBoktaTip') : undefined;
};

/**
 * The form for the settings of a port: on or off, power, speed and VLANs. The user changes them, confirms any risk, and
 * saves all together. `settings`: those that the port has when the form opens.
 */
function PortSettings({ route, settings }: Props & { settings: SwitchPort }) {
  const t = I18n.t;
  const { fromNimbo, isLoq, isFep, selAliasData, scene } = route.params;
  const [port] = useState(() => toShownPort(selAliasData, route.params));
  const [before, setBefore] = useState(() => formOf(settings));
  const [form, setForm] = useState(before);
  const [isChoosingRate, setChoosingRate] = useState(false);
  const [showsFault, setShowsFault] = useState(false);
  const change = (newValues: Partial<PortForm>) => {
    // While saving, the form keeps what is being saved.
    if (!save.isBusy) setForm((currentForm) => ({ ...currentForm, ...newValues }));
  };

  // A scene other than "normal" sets the VLANs itself.
  const hasVlans = !isLayer3Port(port) && (!scene || scene === 'normal');
  const vlansQuery = useVlans(route.params);
  const changes = changesOf(before, form);
  const fault = changes.vlan ? faultOfPermitted(form, before, vlansQuery.data?.vlans ?? [], isFep) : undefined;

  /**
   * Saves the port's settings. Then waits until the switch's page shows them (`isShown`) or time is up, and closes the
   * screen either way. After a failure, the form stays open.
   */
  const save = useWrite(
    async () => {
      try {
        await savePort(route.params, port, before, form);
        if (changes.vlan) showVlans(route.params, [port], form);
        if (changes.enable) showPort(route.params, port, { enable: `${form.enable}` });
        if (changes.poe) showPort(route.params, port, { poeAdminStatus: form.poe ? 'On' : 'Off' });
      } catch (error) {
        setBefore(beforeNextSave(before, form, error));
        if (await tellIfUnreachable(route.params, error, { isSaving: true })) throw new AlreadyTold(error);
        void reportSwitchChange('portSet');
        throw error;
      }
      return withTimeout(reportSwitchChange('portSet'), READ_BACK_TIMEOUT_MS).catch(() => false);
    },
    [],
    (isShown) => {
      toast.showCenterTips(t(isShown ? 'switch.portSetSus' : 'switch.portSetSusTip'));
      back(route);
    },
  );

  /** Asks about the risks of the change, and saves it. Says first what is wrong with the VLANs, if anything is. */
  const confirm = () => {
    setShowsFault(true);
    if (fault) return;
    const [currentPort = port] = latestOf([port], route.params);
    if (currentPort.uplink && changes.enable && !form.enable) return void refuse(t('switch.uplinkStaysOn'));
    const risk = riskOf(currentPort, changes, form);
    // Without a risk, nothing is connected, so no Wi-Fi loses its VLAN.
    const wifis = changes.vlan ? lostWifis(route.params, [before], form) : '';
    askToConfirm(risk && [risk, wifis].filter(Boolean).join('\n'), save.run);
  };
  /** Sets in the form whether the port supplies power. Before it is turned off, the user has to confirm it. */
  const turnPower = (poe: boolean) => {
    trackPort(route.params, t('switch.poeSW'), eventRecords.evSetFepPoe);
    if (poe) return change({ poe });
    void askWithRisk(route.params.network, (risk) =>
      askToConfirm(sentences(t('switch.poeOffTip'), risk), () => change({ poe })),
    );
  };

  // On site (not `fromNimbo`), smart switches (`isLoq`) have other speeds, and their power can't be set.
  const rates = ratesOf(port, isLoq && !fromNimbo);
  const canSetPower = hasPower(port) && (fromNimbo || !isLoq);
  const isChanged = Object.values(changes).some(Boolean);
  useHeader({ ...headOf(route), onBack: useWayBack(route, isChanged && !save.isBusy) });
  return (
    <Screen
      foot={
        isChanged ? (
          <Button type="primary" loading={save.isBusy} onPress={confirm}>
            {t('common.save')}
          </Button>
        ) : undefined
      }
    >
      <Rows>
        <SwitchRow
          title={t('switch.portSW')}
          value={form.enable}
          disabled={save.isBusy}
          onChange={(enable) => {
            trackPort(route.params, t('switch.portSW'), eventRecords.evSetFepStates);
            change({ enable });
          }}
        />
        {canSetPower ? (
          <SwitchRow title={t('switch.poeSW')} value={form.poe} disabled={save.isBusy} onChange={turnPower} />
        ) : null}
        <Row title={t('switch.speedDuplex')} value={portRateText(form)} onPress={() => setChoosingRate(true)} />
      </Rows>
      {hasVlans ? (
        <VlanSettings
          device={route.params}
          query={vlansQuery}
          form={form}
          onChange={change}
          error={showsFault ? fault : undefined}
        />
      ) : null}
      <ListPickerModal
        isOpen={isChoosingRate}
        modalTitle={t('switch.speedDuplex')}
        initItem={portRateText(form)}
        dataList={rates.map(portRateText)}
        onCloseModal={(isConfirmed, choice) => {
          const rate = rates[choice?.scrollIndex ?? -1];
          if (isConfirmed && rate) {
            trackPort(route.params, t('switch.dateTrans'), eventRecords.evSetFepSpeed);
            change(rate);
          }
          setChoosingRate(false);
        }}
      />
    </Screen>
  );
}
