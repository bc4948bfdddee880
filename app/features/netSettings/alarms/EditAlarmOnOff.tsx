/*
 * Reads a network's alarm switches, groups them into kinds and shows a row for each kind. A row
 * writes its change for all types of its kind and holds the user's choice itself, as the data on
 * the screen is older than the press. `readAt` tells the row when the data was read, so that it
 * knows when to give up its choice.
 */
import { useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { lookOnlyNote } from '#/components/network/lookOnlyNote';
import { Empty } from '#/components/screen/Empty';
import { Reading } from '#/components/screen/Reading';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { SwitchRow } from '#/components/screen/SwitchRow';
import { useWrite } from '#/core/changes/useWrite';
import type { ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { getWarningSwitch } from '#/features/notices';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { callInTenant } from '#/services/cloud/tenants';
import { type AlarmKind, alarmKindsOf } from './alarmKinds';
import { switchAlarms } from './switchAlarms';

/**
 * The read and the rows' writes must use the same key, as it ties a write to the data that it
 * changes.
 */
const keyOf = ({ lnid }: NetworkRecord) => ['alarmSwitches', lnid];

/** Lets the user choose for which problems in the network the cloud raises an alarm. */
export default function EditAlarmOnOff({ route }: ScreenProps<'EditAlarmOnOff'>) {
  const t = I18n.t;
  const { network } = route.params;
  const { nimboGroupId } = network;
  useHeader({ title: t('alarms.title'), subtitle: network.networkName });
  // A network without a group can't be asked about. Throwing inside the read makes this a failed
  // query and not a crash while rendering.
  const query = useRead(keyOf(network), async () => {
    if (!nimboGroupId) throw new Error(t('netInfo.optimizeChannelTip'));
    return callInTenant(network, () => getWarningSwitch(nimboGroupId));
  });
  // Serves twice: as the note at the foot, and as the flag that disables the switches.
  const lookOnly = lookOnlyNote(network);
  return (
    <Screen foot={lookOnly}>
      <Reading
        query={query}
        failure={t('alarms.notRead')}
        isEmpty={({ data }) => !data?.length}
        empty={<Empty icon="bell-alert" title={t('alarms.none')} text={t('alarms.noneText')} />}
      >
        {({ data = [] }) => (
          <Rows note={t('alarms.note')}>
            {alarmKindsOf(data).map((kind) => (
              <KindRow
                key={kind.name}
                network={network}
                kind={kind}
                readAt={query.dataUpdatedAt}
                disabled={!!lookOnly}
              />
            ))}
          </Rows>
        )}
      </Reading>
    </Screen>
  );
}

type Props = { network: NetworkRecord; kind: AlarmKind; readAt: number; disabled: boolean };

/**
 * Shows a switch for one kind of alarms. Once the user has pressed it, it shows his choice until the alarms are read
 * again.
 */
function KindRow({ network, kind, readAt, disabled }: Props) {
  const { name, types, state } = kind;
  const [choice, setChoice] = useState<{ isOn: boolean; savedAt: number }>();
  // While the write runs, `savedAt` is infinite, so no read that ends meanwhile can flip the
  // switch back. A failure drops the choice, which shows the state last read, and is thrown on so
  // that `useWrite` learns of it. After success, the present time lets the next read take over.
  const write = useWrite(async (isOn: boolean) => {
    setChoice({ isOn, savedAt: Number.POSITIVE_INFINITY });
    await switchAlarms(network, types, isOn).catch((error) => {
      setChoice(undefined);
      throw error;
    });
    setChoice({ isOn, savedAt: Date.now() });
  }, keyOf(network));
  // With a choice saved at 1000, data read at 900 is ignored and data read at 1200 wins.
  const isChoiceNewer = !!choice && readAt <= choice.savedAt;
  // A kind that is partly on shows as off, with a note that says so. The note goes as soon as the
  // user has chosen, since his choice covers all types of the kind.
  return (
    <SwitchRow
      title={I18n.t(`alarms.${name}`)}
      note={I18n.t(state === 'partly' && !isChoiceNewer ? 'alarms.partly' : `alarms.${name}Note`)}
      value={isChoiceNewer ? choice.isOn : state === 'on'}
      loading={write.isBusy}
      disabled={disabled}
      onChange={write.run}
    />
  );
}
