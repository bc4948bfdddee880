import { useState } from 'react';
import { Text, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Card } from '#/components/screen/Card';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { SwitchRow } from '#/components/screen/SwitchRow';
import { type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { Constant } from '#/core/constants/Constant';
import { toast } from '#/core/helpers/toast';
import { back, navigate, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { checkItemParams } from '#/model/scene/config/checkItems';
import { clearLoqPortSelectStatus } from '#/model/scene/config/portMarks';
import { IPTV_MARK } from '#/model/scene/config/scenePush';
import { VlanField } from '../address/VlanField';
import { LanPorts } from '../ports/LanPorts';
import { deviceTitle, PortCard } from '../ports/PortCard';
import { PortFields } from '../ports/PortFields';
import { usePorts } from '../ports/usePorts';
import { SceneQuestionModal } from '../SceneQuestionModal';
import { pressTvPort, withoutTv } from './iptvPorts';

/** Television: where its signal comes in, and where its boxes are. */
export default function PageIPTV({ route }: ScreenProps<'PageIPTV'>) {
  const t = I18n.t;
  const { params } = route;
  const { network, fromNimbo, initialData, allItemList, gateWayInfo, wanVlanList } = params;
  const { vuLinkTlDevPorts = [] } = params;
  const [item, setItem] = useState(() => structuredClone(initialData));
  const [isExplained, setExplained] = useState(false);
  const { isOpen, vlan, kivSelected, workName, keyId } = item;
  /** It divides its ports itself; behind other gateways the switches do. */
  const hasVu = /VU|ZOQ/.test(gateWayInfo.productType ?? '');
  const ports = usePorts(item, params, hasVu ? [] : params.loqDevList);
  const { vuPortSelected, lanPortIdList } = ports.marks;
  useHeader({
    title: t('pageIPTV.iptvAccessNet'),
    subtitle: network.networkName,
    right: { label: t('components.help'), icon: 'yiwen', onPress: () => setExplained(true) },
  });

  const change = (fields: Partial<typeof item>) => setItem((now) => ({ ...now, ...fields }));
  const setLanPorts = (marks: number[]) => ports.setMarks((now) => ({ ...now, vuPortSelected: marks }));
  const onLanPort = (place: number) => {
    const marks = pressTvPort(vuPortSelected, place);
    if (marks) setLanPorts(marks);
    else toast.show(t('pageIPTV.atLeastPort'));
  };
  const hasPort = hasVu ? vuPortSelected.includes(IPTV_MARK) : ports.hasPort;

  const faultOf = (): string | undefined => {
    if (!isOpen) return undefined;
    const { success, msg } = checkItemParams(item, allItemList, { wanVlanList });
    if (!success) return msg;
    if (hasVu) {
      if (!hasPort) return t('pageIPTV.atLeastVuPort');
      return kivSelected.length ? undefined : t('pageIPTV.atLeastPanelAP');
    }
    if (!ports.devSelected.length) return t('pageIPTV.pleaseSelectDevice');
    return hasPort ? undefined : t('pageIPTV.atLeastOnePort');
  };
  const save = () => {
    const fault = faultOf();
    if (fault) return toast.showCenterTips(fault);
    const serials = ports.devSelected.map(({ serialNumber }) => serialNumber);
    const settled = <S extends { serialNumber: string }>(list: S[]) =>
      isOpen ? list : clearLoqPortSelectStatus(list, serials, keyId);
    params.checkIPTVStatus(
      {
        ...item,
        hasVu,
        vuPortSelected,
        lineNetCfg: { hasSelectOnePort: isOpen && hasPort },
        devSelected: settled(ports.devSelected),
      },
      { loqDevList: settled(ports.marks.loqDevList) },
    );
    back(route);
  };

  const title = deviceTitle({
    ...gateWayInfo,
    name: (Constant.isIntlVersion() && gateWayInfo.aliasName) || gateWayInfo.name,
  });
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
          onChange={(now) => {
            change({ isOpen: now });
            if (!now) setLanPorts(withoutTv(vuPortSelected));
          }}
        />
      </Rows>
      {isOpen && hasVu ? (
        <>
          <View>
            <Text style={type.label}>{t('pageIPTV.selectOpticalModem')}</Text>
            <Text style={type.note}>{t('pageIPTV.firstPort')}</Text>
          </View>
          <PortCard
            device={gateWayInfo}
            title={title}
            lines={vuLinkTlDevPorts.includes(1) ? ['taken', 'managed'] : ['taken']}
          >
            <LanPorts
              ports={lanPortIdList.map((id, place) => {
                const mark = vuPortSelected[place] ?? -1;
                const isChosen = mark === IPTV_MARK;
                return {
                  id,
                  isChosen,
                  isTaken: mark > 0 && !isChosen,
                  isManaged: place > 0 && !!vuLinkTlDevPorts[place],
                  isReserved: place === 0,
                };
              })}
              onPress={onLanPort}
            />
          </PortCard>
          <Rows note={t('pageIPTV.connectAPHelp')}>
            <Row
              title={t('pageIPTV.connectAP')}
              value={
                kivSelected.length || (
                  <Text style={[type.text, { color: Colors.danger5 }]}>{t('pageIPTV.pleaseSelect')}</Text>
                )
              }
              onPress={() => navigate('KivSelectPage', { network, fromNimbo, kivSelected, refresh: change })}
            />
          </Rows>
        </>
      ) : null}
      {isOpen && !hasVu ? (
        <PortFields {...{ ports, network, fromNimbo, workName, allItemList, vuLinkTlDevPorts }} />
      ) : null}
      {isOpen ? (
        <Card>
          <VlanField title="VLAN ID" vlan={vlan} onChange={(next) => change({ vlan: next })} />
        </Card>
      ) : null}
      <SceneQuestionModal
        network={network}
        questionModal={isExplained ? (hasVu ? 'ovra_iptv' : 'knet_iptv') : ''}
        onClosed={() => setExplained(false)}
      />
    </Screen>
  );
}
