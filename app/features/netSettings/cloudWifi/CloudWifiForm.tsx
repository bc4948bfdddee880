/*
 * Lets the user edit, add or delete an SSID that the cloud keeps for a network. At each render the
 * fields are compared with the given `ssid`, which yields the changes to send and the errors to
 * show. Saving passes the checks in `onSave` and a possible question about the VLAN before `save`
 * writes the SSID, tells the list through `onEdited`, and saves the guests' page last. `draft`
 * lives as long as the form and is shared by saving and deleting, so that a next try knows what
 * was already sent.
 */
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { BoundOnlyNotice } from '#/components/network/BoundOnlyNotice';
import { lookOnlyNote } from '#/components/network/lookOnlyNote';
import { NewAccessNotices } from '#/components/network/NewAccessNotices';
import { askBefore } from '#/components/overlay/askBefore';
import { askToSave } from '#/components/overlay/askToConfirm';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { useWayBack } from '#/components/screen/useWayBack';
import { space, type } from '#/components/theme';
import { noteIfAnswered } from '#/core/changes/noteIfAnswered';
import { useWrite } from '#/core/changes/useWrite';
import { Colors } from '#/core/constants/Colors';
import { toast } from '#/core/helpers/toast';
import { back } from '#/core/navigation';
import { userLogConfig } from '#/core/telemetry/userLog';
import { userLogData } from '#/core/telemetry/userLogData';
import { I18n } from '#/core/text/I18n';
import { wanQuestionFor } from '#/model/scene/readWanVlans';
import { useWanVlans } from '#/model/scene/useWanVlans';
import { SaveNote } from '../wifi/SaveNote';
import { SharedLimitNotice } from '../wifi/SharedLimitNotice';
import { HideRow, NatField, OpenField } from '../wifi/ssidFields';
import { hasNewAccess } from '../wifi/ssidForm';
import { isUnfinished } from '../wifi/wifiFormState';
import type { CloudWifiParams } from './CloudWifiList';
import { type CloudSsidForm, cloudChangesOf, cloudFaultsOf, cloudFormOf } from './cloudSsidForm';
import { addSsid, type CloudSsidDraft, changeSsid, cloudWifiKey, deleteSsid } from './cloudSsids';

type Props = CloudWifiParams & {
  /** Saves the login page of the Wi-Fi's guests. Called after each save of the Wi-Fi. */
  savePortal?: (wlanId: number, ssidName: string) => Promise<void>;
  route: { key: string };
};

/**
 * The second and third radio have the same band, so only the number in the title tells their rows
 * apart. The numbers are strings because `relatedRadio` joins them, as in "1,2".
 */
const radios = [
  ['1', '2.4 GHz'],
  ['2', '5 GHz'],
  ['3', '5 GHz'],
] as const;

/** Shows a form for a Wi-Fi that the cloud keeps, or for a new one. The user can save it or delete the Wi-Fi. */
export function CloudWifiForm({ network, source, ssid, onEdited, savePortal, route }: Props) {
  const t = I18n.t;
  // Kept in state so that it stays the same object at each render: `form !== firstForm` below
  // tells by identity whether the user has touched a field.
  const [firstForm] = useState(() => cloudFormOf(ssid));
  const [form, setForm] = useState(firstForm);
  // Errors stay hidden until the first press on save. From then on they follow each keystroke,
  // because `faults` is worked out anew at each render.
  const [isChecked, setChecked] = useState(false);
  /** What the form has sent, for the next try. */
  const [draft] = useState<CloudSsidDraft>({ earlierTries: [] });
  // Merges into the current state, not into the `form` of this render, so two changes before the
  // next render don't undo each other.
  const change = (fields: Partial<CloudSsidForm>) => setForm((current) => ({ ...current, ...fields }));
  const wanVlans = useWanVlans(network);
  const faults = cloudFaultsOf(form, ssid, wanVlans);
  const shownFaults = isChecked ? faults : {};
  // For a new SSID these are all fields, so the save button is enabled from the start. For an
  // existing one, earlier tries count, too: if renaming "A" to "B" broke off and the user types
  // "A" again, the name is still sent, because "B" may have arrived.
  const changes = cloudChangesOf(form, ssid, draft.earlierTries);
  const isChanged = !!Object.keys(changes).length;

  const leave = () => back(route);
  const keys = cloudWifiKey(network);
  // Called only after the cloud's write has succeeded, so a failed try isn't logged as a change.
  const report = (event: 'wifiNew' | 'wifiSave' | 'wifiDelete') => {
    const { wirelessConfig } = userLogData;
    userLogConfig(wirelessConfig, wirelessConfig[event], network.nimboGroupId, network.lnid);
  };
  /** Changes the Wi-Fi as the form says, or adds a new one. Then saves the login page of its guests, if it has one. */
  const save = useWrite(
    async () => {
      // `changes` is partial by its type, so the name that `addSsid` requires is given separately,
      // trimmed as in `changes`.
      const saving = ssid
        ? changeSsid(network, source, ssid, changes, draft)
        : addSsid(network, source, { ...changes, ssidName: form.ssidName.trim() }, draft);
      const wlanId = await noteIfAnswered(draft, saving);
      // Comes before the guests' page is saved: if that fails, the SSID has changed all the same,
      // and the list has to be read again when it closes.
      onEdited();
      report(ssid ? 'wifiSave' : 'wifiNew');
      // If this rejects, the whole write does, although the SSID is saved. The next try then finds
      // a new SSID through the number in `draft` and changes it, instead of adding a second one.
      await savePortal?.(Number(wlanId), form.ssidName);
    },
    keys,
    () => {
      toast.success(t('common.saveConfigOk'));
      leave();
    },
  );
  const remove = useWrite(
    async () => {
      // The delete button is there only for an existing SSID; this check narrows the type.
      if (!ssid) return;
      await noteIfAnswered(draft, deleteSsid(network, source, ssid, draft));
      onEdited();
      report('wifiDelete');
    },
    keys,
    leave,
  );
  // Either write locks the whole form, so that saving and deleting can't overlap.
  const isBusy = save.isBusy || remove.isBusy;
  // If there is such a note, it replaces the foot with the save button, makes the screen read-only
  // and removes the delete button.
  const lookOnly = lookOnlyNote(network);
  const onPressDelete = () =>
    askBefore({ title: t('netInfo.deleteWifi', { name: ssid?.ssidName }), message: t('netInfo.deleteWifiTip') }, () =>
      remove.run(),
    );
  // After a try that broke off, the user is warned that the Wi-Fi may be half changed ("halfMade").
  useHeader({
    title: t(ssid ? 'WifiSettingIntl.editTitle' : 'netInfo.addNewWiFi'),
    subtitle: network.networkName,
    onBack: useWayBack(
      route,
      !isBusy && (isUnfinished(draft) ? 'halfMade' : isChanged && !lookOnly && form !== firstForm),
    ),
    right: ssid && !lookOnly && { label: t('common.delete'), icon: 'delete', onPress: onPressDelete, disabled: isBusy },
  });
  const onSave = () => {
    setChecked(true);
    // Looks at `faults`, not `shownFaults`: `setChecked` takes effect only at the next render, so
    // on the first press `shownFaults` is still empty.
    if (Object.keys(faults).length) return;
    askToSave(wanQuestionFor(wanVlans, form.vlanId, ssid && firstForm.vlanId), save.run);
  };
  // Adds a radio at the end, whatever its number. Taking "1" out of ["1", "2"] and adding it again
  // gives ["2", "1"], which still isn't a change, because the radios are sorted before they are
  // compared.
  const toggleRadio = (radio: string) =>
    change({
      radios: form.radios.includes(radio)
        ? form.radios.filter((otherRadio) => otherRadio !== radio)
        : [...form.radios, radio],
    });
  // Such an SSID has no common password, so a note replaces the field, and `cloudFaultsOf` doesn't
  // check the password either.
  const hasKeyPerUser = ssid?.ppskEnable === 'true';
  const password = hasKeyPerUser ? (
    <Text style={type.note}>{t('EditNetInfo.ownKeys')}</Text>
  ) : (
    <Field label={t('common.password')} help={t('customizeScene.wifiPwdFormat')} error={shownFaults.password}>
      <Input value={form.password} onChangeText={(text) => change({ password: text })} secureTextEntry />
    </Field>
  );
  return (
    <Screen
      isLocked={isBusy}
      isReadOnly={!!lookOnly}
      foot={
        lookOnly ?? (
          <View style={styles.foot}>
            <SaveNote
              faults={shownFaults}
              labels={{ ssidName: t('common.name'), password: t('common.password'), vlanId: 'VLAN' }}
            >
              {t(ssid ? 'netInfo.homeEffect' : 'EditNetInfo.effectNew')}
            </SaveNote>
            <Button type="primary" loading={isBusy} disabled={!isChanged} onPress={onSave}>
              {t('common.save')}
            </Button>
          </View>
        )
      }
    >
      <Card>
        <Field label={t('common.name')} error={shownFaults.ssidName}>
          <Input isSsid value={form.ssidName} onChangeText={(ssidName) => change({ ssidName })} autoCorrect={false} />
        </Field>
        <OpenField value={!form.isProtected} onChange={(isOpen) => change({ isProtected: !isOpen })} />
        {form.isProtected ? password : null}
      </Card>
      <Rows title={t('EditNetInfo.band')}>
        {radios.map(([radio, band]) => (
          <Row
            key={radio}
            title={t('WifiSettingIntl.radio', { radio })}
            value={band}
            several
            chosen={form.radios.includes(radio)}
            onPress={() => toggleRadio(radio)}
          />
        ))}
      </Rows>
      {shownFaults.radios ? (
        <Text role="alert" style={styles.error}>
          {shownFaults.radios}
        </Text>
      ) : null}
      <Rows>
        <HideRow value={form.ishidden} onChange={(ishidden) => change({ ishidden })} />
      </Rows>
      <Card>
        <NatField value={!form.isBridge} onChange={(isNat) => change({ isBridge: !isNat })} />
        <Field label="VLAN" help={t('EditNetInfo.vlanHelp')} error={shownFaults.vlanId}>
          <Input value={form.vlanId} onChangeText={(vlanId) => change({ vlanId })} keyboardType="number-pad" />
        </Field>
      </Card>
      {ssid && hasNewAccess(changes) ? (
        <NewAccessNotices network={network} fromNimbo wlanId={ssid.wlanId} isRenamed={'ssidName' in changes} />
      ) : null}
      {'vlanId' in changes ? (
        <>
          <BoundOnlyNotice network={network} />
          {/* The speed limits of VLANs follow only the Wi-Fis of a template, not those of an access controller. */}
          {'controller' in source ? null : <SharedLimitNotice {...{ network, ssid }} vlan={form.vlanId} />}
        </>
      ) : null}
    </Screen>
  );
}

const styles = StyleSheet.create({ foot: { gap: space.m }, error: { ...type.note, color: Colors.danger5 } });
