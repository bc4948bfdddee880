/*
 * Holds the edited television settings and port marks, checks them, and saves them with the
 * situation from which the user started, so that the save can tell his changes from a colleague's.
 * Pressing "Save" runs the checks, then asks for confirmation, then writes, and then replaces this
 * page with the progress page. The draft remembers a partly finished save for the next try. What
 * leaving would lose is worked out on each render and reported to the page through `onEdit`.
 */
import { useEffect, useRef, useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { Button } from '#/components/kit/Button';
import { lookOnlyNote } from '#/components/network/lookOnlyNote';
import { askToSave } from '#/components/overlay/askToConfirm';
import { getImage } from '#/components/picture/getImage';
import { Picture } from '#/components/picture/Picture';
import { Card } from '#/components/screen/Card';
import { Screen } from '#/components/screen/Screen';
import type { Unsaved } from '#/components/screen/useWayBack';
import { type } from '#/components/theme';
import { isHalfMade } from '#/core/changes/runStepsAndReport';
import { useWrite } from '#/core/changes/useWrite';
import { toast } from '#/core/helpers/toast';
import { type Routes, replace } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { missingForTv, TvFields, usePorts } from '#/features/sceneConfig';
import { checkItemParams } from '#/model/scene/config/checkItems';
import { getNetworkType } from '#/model/scene/config/getNetworkType';
import type { IptvItem } from '#/model/scene/config/SceneWorkConfig';
import { wanQuestionFor } from '#/model/scene/readWanVlans';
import { useWanVlans } from '#/model/scene/useWanVlans';
import { planKey } from '../area/readPlan';
import type { PortSituation } from './readPorts';
import { saveTv, type TvDraft } from './saveTv';

type Props = {
  params: Routes['SmartSceneIPTV'];
  situation: PortSituation;
  /** Called with what leaving the form would lose. */
  onEdit: (unsaved: Unsaved) => void;
};

/**
 * Lets the user choose the ports, access points and VLAN of television, and saves them. Then a page shows how the
 * devices apply them. `situation`: the network's ports and what uses them.
 */
export function TvForm({ params, situation, onEdit }: Props) {
  const t = I18n.t;
  const { network, fromNimbo = true, initialData, allItemList = [], loadData } = params;
  const { gateWayInfo, vuLinkTlDevPorts } = situation;
  // A deep copy, so that edits don't reach the route's parameters, which `saveTv` still gets as
  // the state before. `isOpen` is set because saving this form means turning television on.
  const [item, setItem] = useState<IptvItem>(() => ({ ...structuredClone(initialData), isOpen: true }));
  const change = (fields: Partial<IptvItem>) => setItem((current) => ({ ...current, ...fields }));
  const usesGatewayPorts = getNetworkType(network) === 'ovra';
  const wanVlans = useWanVlans(network);
  // Gives the port marks as the user changes them. `situation` itself stays as it was read, which
  // the comparison in `saveTv` relies on.
  const ports = usePorts(item, situation, situation.loqDevList);
  const draft = useRef<TvDraft>({});
  /** The values of the form, as JSON. */
  const values = JSON.stringify([item, ports.marks]);
  // Starts with the values of the first render, so a form that has just been opened counts as
  // saved.
  const savedValues = useRef(values);

  const showProgress = (startSetTime: number) =>
    replace('SmartSceneSetProcess', {
      network,
      fromNimbo,
      startSetTime,
      allDeviceList: [],
      isFirstEnter: false,
      loadData,
    });
  const save = useWrite(
    async () => {
      // If this throws, the lines below are skipped: the values still count as unsaved, and
      // `draft` keeps the progress for the next press.
      const startedAt = await saveTv(params, item, { before: situation, after: ports.marks }, draft.current);
      savedValues.current = values;
      // Television is in use now, also if the user has left this page.
      loadData?.();
      return startedAt;
    },
    planKey(network),
    showProgress,
  );
  // A half-made save outranks the comparison, since the network is then in between even if the
  // form looks unchanged. While saving, nothing is reported as unsaved.
  const unsaved = !save.isBusy && (isHalfMade(draft.current) ? 'halfMade' : values !== savedValues.current);
  // Runs as an effect because `onEdit` sets state in the page, which React doesn't allow while
  // this form renders.
  useEffect(() => onEdit(unsaved), [unsaved, onEdit]);

  const pressSave = () => {
    trackEvent(eventRecords.evClickSaveSmartSceneIptv, {}, { network });
    // The ports are checked only if the item itself passes, so the user sees one fault at a time.
    const { success, msg } = checkItemParams(item, allItemList);
    const fault = success ? missingForTv(ports, item, usesGatewayPorts) : msg;
    if (fault) return toast.showCenterTips(fault);
    // The VLAN before counts only if television was on. Otherwise there was no earlier VLAN in use
    // to compare with.
    askToSave(wanQuestionFor(wanVlans, item.vlan, initialData.isOpen ? initialData.vlan : undefined), save.run);
  };
  const lookOnly = lookOnlyNote(network);
  const helpTopic = usesGatewayPorts ? 'ovra_iptv' : 'knet_iptv';
  return (
    <Screen
      isLocked={save.isBusy}
      isReadOnly={!!lookOnly}
      foot={
        lookOnly ?? (
          <Button type="primary" loading={save.isBusy} onPress={pressSave}>
            {t('common.save')}
          </Button>
        )
      }
    >
      <Card>
        <Picture source={getImage(`SceneConfig20_QsModalBox2_${helpTopic}`)} style={styles.picture} />
        <Text style={type.text}>{t(`sceneQuestion.${helpTopic}`)}</Text>
      </Card>
      <TvFields
        {...{ network, fromNimbo, item, ports, vuLinkTlDevPorts, allItemList }}
        gateway={usesGatewayPorts ? gateWayInfo : undefined}
        onChange={change}
      />
    </Screen>
  );
}

const styles = StyleSheet.create({ picture: { width: '100%', maxWidth: 280, alignSelf: 'center' } });
