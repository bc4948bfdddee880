import { StyleSheet, Text, View } from 'react-native';
import { DeviceRow } from '#/components/device/DeviceRow';
import { Iconfont } from '#/components/icon/Iconfont';
import { Button } from '#/components/kit/Button';
import { Field } from '#/components/screen/Field';
import { LockContext } from '#/components/screen/fieldContext';
import { Input } from '#/components/screen/Input';
import { Phrase } from '#/components/screen/Phrase';
import { Rows } from '#/components/screen/Rows';
import { Segments } from '#/components/screen/Segments';
import { hairline, space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { macText } from '#/core/helpers/mac';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import { typeLabel } from './typeLabel';
import { CLEAR_OLD_NETWORK, type ConflictNetworkEntry, canAdopt, JOIN_OLD_NETWORK } from './useConflicts';

/** Devices without a network report such a name. */
const isNameless = (name: string) => ['', 'defaultNetwork', 'default'].includes(name);

const Title = ({ name }: { name: string }) =>
  isNameless(name) ? (
    <Text style={type.text}>{I18n.t('ConflictHandle.needPrjtPwd')}</Text>
  ) : (
    <Text style={type.text}>
      <Phrase text="ConflictHandle.needPrjtPwdToAdd1" params={{ name }} marks={{ name: type.label }} />
    </Text>
  );

type Props = {
  entry: ConflictNetworkEntry;
  fromNimbo?: boolean;
  onChange: (fields: Partial<ConflictNetworkEntry>) => void;
  onAdd: () => void;
};

type BlockProps = Omit<Props, 'onAdd'> & {
  /** Absent if the devices can't be added from here. */
  onAdd?: () => void;
};

/**
 * Asks for the password of the devices' network, and says why the last one didn't work. For a router, the user chooses
 * whether its old network is cleared or taken over. While the devices are being added, the form is locked.
 */
function PasswordPart({ entry, fromNimbo, onChange, onAdd }: Props) {
  const t = I18n.t;
  const { onInput: typedPassword, tabsIndex: addMode } = entry;
  const hasFailed = entry.state === 'fail';
  const isBusy = entry.state === 'loading';
  const waitingNote = `${t('ConflictHandle.plsWait')}\n${t('ConflictHandle.tryAdding')}`;
  // The cloud's reason usually names the devices.
  const areDevicesNamed = fromNimbo && entry.failDevices.split(', ').every((sn) => entry.failString.includes(sn));
  const fault = [
    t('ConflictHandle.wrongPwdNeedTryAgain'),
    ...(entry.failDevices && !areDevicesNamed ? [labelled(t('ConflictHandle.wrongPwdSwitch'), entry.failDevices)] : []),
    ...(fromNimbo ? [labelled(t('ConflictHandle.details'), entry.failString)] : []),
  ].join('\n');
  const joinsOldNetwork = canAdopt(entry) && addMode === JOIN_OLD_NETWORK;
  const addText = joinsOldNetwork ? 'ConflictHandle.addToNet' : 'ConflictHandle.addToNewNet';
  return (
    <LockContext.Provider value={isBusy}>
      {canAdopt(entry) ? (
        <Field label={t('notice.addMode')}>
          <Segments
            options={[
              { value: CLEAR_OLD_NETWORK, label: t('ConflictHandle.clearConfig') },
              { value: JOIN_OLD_NETWORK, label: t('ConflictHandle.useOldConfig') },
            ]}
            value={addMode}
            onChange={(tabsIndex) => onChange({ tabsIndex })}
          />
        </Field>
      ) : null}
      <Title name={entry.networkName} />
      {joinsOldNetwork || isNameless(entry.networkName) ? null : (
        <Text style={type.note}>{t('ConflictHandle.leaveIt')}</Text>
      )}
      <Field error={hasFailed ? fault : undefined} help={isBusy ? waitingNote : undefined}>
        <Input
          value={typedPassword}
          // The error was about the former password.
          onChangeText={(onInput) => onChange({ onInput, state: 'init' })}
          placeholder={t('ConflictHandle.devicePwd')}
          secureTextEntry
          returnKeyType="done"
          onSubmitEditing={onAdd}
        />
      </Field>
      <Button type="primary" loading={isBusy} onPress={onAdd}>
        {t(hasFailed ? 'common.retry' : addText)}
      </Button>
    </LockContext.Provider>
  );
}

/** Lists the devices of another network. Below them, the user adds them with their password, and sees how that goes. */
export function NetworkBlock({ onAdd, ...props }: BlockProps) {
  const t = I18n.t;
  const { entry, fromNimbo } = props;
  const { state, failString, wrongPassword, conflictList, joined } = entry;
  const hasForm = state === 'init' || state === 'loading' || (state === 'fail' && wrongPassword);
  return (
    <Rows>
      {conflictList.map((device) => (
        <DeviceRow
          key={device.sn}
          device={device}
          name={typeLabel(device.deviceType)}
          notes={[
            // Refusals name devices by their serial number.
            labelled('SN', device.sn),
            device.mac && labelled('MAC', macText(device.mac)),
            state !== 'success' && joined.includes(device.sn) && t('ConflictHandle.added'),
          ]}
        />
      ))}
      {onAdd ? (
        <View aria-live="polite" style={styles.part}>
          {hasForm ? <PasswordPart {...props} onAdd={onAdd} /> : null}
          {state === 'success' ? (
            <View style={styles.state}>
              <Iconfont name="chenggong" color={Colors.success5} />
              <Text style={[type.label, styles.lines]}>{t('ConflictHandle.added')}</Text>
            </View>
          ) : null}
          {state === 'fail' && !wrongPassword ? (
            <View style={styles.state}>
              <Iconfont name="alert-circle" color={Colors.danger5} />
              <Text style={[type.text, styles.lines]}>{failString || t('ConflictHandle.conflictCombineFailed')}</Text>
            </View>
          ) : null}
          {state === 'fail' && !wrongPassword && !fromNimbo ? (
            <Button onPress={onAdd}>{t('common.retry')}</Button>
          ) : null}
        </View>
      ) : null}
    </Rows>
  );
}

const styles = StyleSheet.create({
  part: { ...hairline, justifyContent: 'center', gap: space.m, marginHorizontal: space.l, paddingVertical: space.l },
  state: { flexDirection: 'row', alignItems: 'center', gap: space.m },
  lines: { flex: 1 },
});
