import { useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { Empty } from '#/components/screen/Empty';
import { Reading } from '#/components/screen/Reading';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { SwitchRow } from '#/components/screen/SwitchRow';
import type { ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { useWrite } from '#/core/useWrite';
import { getWarningSwitch } from '#/features/notices';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { updateGroupWarn } from '#/services/cloud/monitor';
import { callInTenant } from '#/services/cloud/tenants';
import { type AlarmKind, alarmKindsOf } from './alarmKinds';

const keyOf = ({ lnid }: NetworkRecord) => ['alarmSwitches', lnid];

/** Of which troubles in this network the cloud raises an alarm. */
export default function EditAlarmOnOff({ route }: ScreenProps<'EditAlarmOnOff'>) {
  const t = I18n.t;
  const { network } = route.params;
  const { nimboGroupId } = network;
  useHeader({ title: t('alarms.title'), subtitle: network.networkName });
  const read = useRead(keyOf(network), async () => {
    if (!nimboGroupId) throw new Error(t('netInfo.optimizeChannelTip'));
    return callInTenant(network, () => getWarningSwitch(nimboGroupId));
  });
  return (
    <Screen>
      <Reading
        read={read}
        failure={t('alarms.notRead')}
        isEmpty={({ data }) => !data?.length}
        empty={<Empty icon="bell-alert" title={t('alarms.none')} text={t('alarms.noneText')} />}
      >
        {({ data = [] }) => (
          <Rows note={t('alarms.note')}>
            {alarmKindsOf(data).map((kind) => (
              <KindRow key={kind.name} network={network} kind={kind} />
            ))}
          </Rows>
        )}
      </Reading>
    </Screen>
  );
}

/** It shows what was asked for until the cloud has said how it is now. */
function KindRow({ network, kind }: { network: NetworkRecord; kind: AlarmKind }) {
  const { name, types, state } = kind;
  const [wanted, setWanted] = useState(false);
  const write = useWrite((isOn: boolean) => {
    setWanted(isOn);
    const flags = { warnEnable: isOn, warnWxEnable: isOn, warnEmailEnable: isOn };
    const switches = types.map((warnType) => ({ warnType, ...flags }));
    return callInTenant(network, () => updateGroupWarn(network, switches));
  }, keyOf(network));
  return (
    <SwitchRow
      title={I18n.t(`alarms.${name}`)}
      note={I18n.t(state === 'partly' ? 'alarms.partly' : `alarms.${name}Note`)}
      value={write.isBusy ? wanted : state !== 'off'}
      loading={write.isBusy}
      onChange={write.run}
    />
  );
}
