/*
 * Edits television in two pieces of state: the draft `item`, and the port marks that `usePorts`
 * keeps. Both count as one form when unsaved changes are looked for. Saving goes in a fixed order:
 * `findFault` can stop it with a tip, then `askToSave` gets the question about the VLAN, if there
 * is one, and `handBack` passes on the result and leaves the page. The gateway's type decides
 * whether its own ports or those of the switches are used, checked and reported.
 */
import { useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { askToSave } from '#/components/overlay/askToConfirm';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { SwitchRow } from '#/components/screen/SwitchRow';
import { useWayBack } from '#/components/screen/useWayBack';
import { CompareTwoObj } from '#/core/helpers/data';
import { toast } from '#/core/helpers/toast';
import { back, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { checkItemParams } from '#/model/scene/config/checkItems';
import { clearLoqPortSelectStatus } from '#/model/scene/config/portMarks';
import { IPTV_MARK } from '#/model/scene/config/SceneChange';
import { wanQuestionFor } from '#/model/scene/readWanVlans';
import type { PortMarks } from '../ports/portChoice';
import { usePorts } from '../ports/usePorts';
import { SceneQuestionModal } from '../SceneQuestionModal';
import { withoutTv } from './iptvPorts';
import { missingForTv, TvFields } from './TvFields';

/**
 * Lets the user switch television on or off, and choose where its signal comes in, where its boxes are plugged in, and
 * its VLAN. "Save" hands this to the page that has opened this one.
 */
export default function PageIPTV({ route }: ScreenProps<'PageIPTV'>) {
  const t = I18n.t;
  const { params } = route;
  const { network, fromNimbo, initialData, allItemList, gateWayInfo, wanVlanList, vuLinkTlDevPorts } = params;
  const [item, setItem] = useState(() => structuredClone(initialData));
  const [isHelpOpen, setHelpOpen] = useState(false);
  const { isOpen, keyId } = item;
  /** Whether television uses the gateway's own ports. With other gateways, it uses those of the switches. */
  const usesGatewayPorts = /VU|ZOQ/.test(gateWayInfo.productType ?? '');
  const helpTopic = usesGatewayPorts ? 'ovra_iptv' : 'knet_iptv';
  // With gateway ports, `usePorts` gets an empty list of switches.
  const ports = usePorts(item, params, usesGatewayPorts ? [] : params.loqDevList);
  const { vuPortSelected } = ports.marks;
  const form = { item, choice: ports.choice };
  // Holds the form of the first render, as the setter is left out. It includes the choice that
  // `usePorts` starts with, so that doesn't count as a change by the user.
  const [formBefore] = useState(form);
  useHeader({
    title: t('pageIPTV.iptvAccessNet'),
    subtitle: network.networkName,
    onBack: useWayBack(route, !CompareTwoObj(form, formBefore)),
    right: { label: t('components.help'), icon: 'yiwen', onPress: () => setHelpOpen(true) },
  });

  const change = (fields: Partial<typeof item>) =>
    setItem((currentTelevision) => ({ ...currentTelevision, ...fields }));
  const findFault = (): string | undefined => {
    // Television that is off can be saved however incomplete its fields are.
    if (!isOpen) return undefined;
    // Ports are looked at only once the fields pass, so the user gets one message at a time.
    const { success, msg } = checkItemParams(item, allItemList, { wanVlanList });
    return success ? missingForTv(ports, item, usesGatewayPorts) : msg;
  };
  /**
   * Hands the settings for television to the page that has opened this one. If television is off, its ports become
   * free.
   */
  const handBack = () => {
    const serials = ports.devSelected.map(({ serialNumber }) => serialNumber);
    // Both the chosen switches and the full list go through this, so that the two agree on which
    // ports are free.
    const releaseIfOff = <S extends { serialNumber: string }>(switches: S[]) =>
      isOpen ? switches : clearLoqPortSelectStatus(switches, serials, keyId);
    // A gateway counts as having a port only if one carries the television mark. Below,
    // `hasSelectOnePort` is false whenever television is off, whatever this says.
    const hasPort = usesGatewayPorts ? vuPortSelected.includes(IPTV_MARK) : ports.hasPort;
    params.checkIPTVStatus(
      {
        ...item,
        hasVu: usesGatewayPorts,
        vuPortSelected,
        lineNetCfg: { hasSelectOnePort: isOpen && hasPort },
        devSelected: releaseIfOff(ports.devSelected),
      },
      { loqDevList: releaseIfOff(ports.marks.loqDevList) },
    );
    back(route);
  };
  const save = () => {
    const fault = findFault();
    if (fault) return toast.showCenterTips(fault);
    // An earlier VLAN counts only if television was on. If it was off with VLAN 20 and is now on
    // with 20, `wanQuestionFor` gets no earlier VLAN; if it was on, it gets 20 as both.
    const vlanBefore = initialData.isOpen ? initialData.vlan : undefined;
    // `handBack` is passed on, not called, so the page stays open until `askToSave` runs it. With
    // television off, there is no question.
    askToSave(isOpen ? wanQuestionFor(wanVlanList, item.vlan, vlanBefore) : undefined, handBack);
  };

  return (
    <Screen
      foot={
        <Button type="primary" onPress={save}>
          {t('pageIPTV.saveSetting')}
        </Button>
      }
    >
      <Rows>
        <SwitchRow
          title={t('pageIPTV.onIPTV')}
          value={isOpen}
          onChange={(isOn) => {
            change({ isOpen: isOn });
            // Gateway ports lose their television mark at once. Switch ports aren't touched here:
            // `handBack` releases them if television is still off on saving.
            if (!isOn)
              ports.setMarks((marks): PortMarks => ({ ...marks, vuPortSelected: withoutTv(marks.vuPortSelected) }));
          }}
        />
      </Rows>
      {isOpen ? (
        <TvFields
          {...{ network, fromNimbo, item, ports, vuLinkTlDevPorts, allItemList }}
          gateway={usesGatewayPorts ? gateWayInfo : undefined}
          onChange={change}
        />
      ) : null}
      <SceneQuestionModal
        network={network}
        questionModal={isHelpOpen ? helpTopic : ''}
        onClosed={() => setHelpOpen(false)}
      />
    </Screen>
  );
}
