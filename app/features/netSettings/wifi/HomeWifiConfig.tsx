import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { lookOnlyNote } from '#/components/network/lookOnlyNote';
import { NewAccessNotices } from '#/components/network/NewAccessNotices';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { Segments } from '#/components/screen/Segments';
import { StaleNotice } from '#/components/screen/StaleNotice';
import { SwitchRow } from '#/components/screen/SwitchRow';
import { useWayBack } from '#/components/screen/useWayBack';
import { space } from '#/components/theme';
import { formBaseline } from '#/core/changes/formBaseline';
import { leftoverOf, useWrite } from '#/core/changes/useWrite';
import { Constant } from '#/core/constants/Constant';
import { CompareTwoObj } from '#/core/helpers/data';
import { judgeNewVersion } from '#/core/helpers/version';
import { navigateByName, type ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
import { useRead } from '#/core/useRead';
import { wifiKey } from '#/model/readKeys';
import { isHidden, isSteering, isWifi6 } from '#/model/settings/ssidSigns';
import { formatHomeWifiConfig, type HomeWifiGroup } from '#/model/settings/wirelessConfigApi';
import type { Ssid } from '#/services/device/wireless';
import { readWifi } from './changeWifis';
import { statusNames } from './HomeWifiList';
import { type HomeWifiForm, homeFaultsOf, homeFormOf, isNameDerived, on5G, withName } from './homeForm';
import { leaveWifi } from './leaveWifi';
import { SaveNote } from './SaveNote';
import { saveHomeWifi } from './saveHomeWifi';

const hasSameNames = (form: HomeWifiForm, otherForm: HomeWifiForm) => {
  const namesOf = ({ g2SsidName, g5SsidName, isDualfrequency }: HomeWifiForm) =>
    isDualfrequency ? [g2SsidName] : [g2SsidName, g5SsidName];
  return `${namesOf(form)}` === `${namesOf(otherForm)}`;
};

const PROTECTED = 'wpa_wpa2-psk';
/** The firmware generation from which a router can lead clients to the better band. */
const STEERS_SINCE = 32;

const withPassword = (form: HomeWifiForm): HomeWifiForm => ({
  ...form,
  ssid: { ...form.ssid, encryptionMode: PROTECTED },
});

/** The form for a Wi-Fi, and the home's Wi-Fis from which it was filled. */
type Editor = {
  group: HomeWifiGroup;
  otherGroups: HomeWifiGroup[];
  before: HomeWifiForm;
  /** If the user has come to protect an open Wi-Fi, the form already asks for a password. */
  firstForm: HomeWifiForm;
  form: HomeWifiForm;
};

const editorFor = (group: HomeWifiGroup, groups: HomeWifiGroup[], needsPassword = false): Editor => {
  const before = homeFormOf(group);
  const firstForm = needsPassword ? withPassword(before) : before;
  const otherGroups = groups.filter(({ type }) => type !== group.type);
  return { group, otherGroups, before, firstForm, form: firstForm };
};

type Props = ScreenProps<'HomeWifiConfig'>;

/**
 * Fills the form with what the page before has read, and reads the Wi-Fis again: another user may have changed them
 * since. The form then shows that, unless the user has edited it. `wifis`: the query.
 */
const useEditor = ({ key, params }: Props['route']) => {
  const { network, fromNimbo = false, ssidConfig, ssidConfigList, needsPassword } = params;
  const [editor, setEditor] = useState(() => editorFor(ssidConfig, ssidConfigList, needsPassword));
  /** What this form has sent before. It may have arrived, even if saving failed. */
  const [earlierTries] = useState<HomeWifiForm[]>([]);
  const wifis = useRead(wifiKey(network, `${fromNimbo}`, 'form', key), async () =>
    formatHomeWifiConfig(await readWifi(network, fromNimbo)),
  );
  const groups = wifis.data;
  // biome-ignore lint/correctness/useExhaustiveDependencies: only when the Wi-Fis have been read
  useEffect(() => {
    const currentGroup = groups?.find(({ type }) => type === ssidConfig.type);
    if (!groups || !currentGroup || earlierTries.length) return;
    setEditor((currentEditor) => {
      const isEdited = currentEditor.form !== currentEditor.firstForm;
      return isEdited ? currentEditor : editorFor(currentGroup, groups, needsPassword);
    });
  }, [groups]);
  const setForm = (edit: (currentForm: HomeWifiForm) => HomeWifiForm) =>
    setEditor((currentEditor) => ({ ...currentEditor, form: edit(currentEditor.form) }));
  return { editor, setForm, earlierTries, wifis };
};

/**
 * Shows a form for one of a home's Wi-Fis: the main one, the one for guests, or the one for appliances. It has one name
 * for both bands, or a name for each. Saving also switches it on.
 */
export default function HomeWifiConfig({ route }: Props) {
  const t = I18n.t;
  const { network, fromNimbo = false, ssidConfig, loadData } = route.params;
  const { type: groupType, text } = ssidConfig;
  const { editor, setForm, earlierTries, wifis } = useEditor(route);
  const { group, otherGroups, before, firstForm, form } = editor;
  /** Whether the name for 5 GHz follows what the user types as the name for 2.4 GHz. */
  const is5GNameDerived = isNameDerived(firstForm);
  /**
   * Whether the form has a switch to lead clients to the better band. At first that depends on the firmware; once the
   * user has chosen one name for both bands, it is always there.
   */
  const [maySteer, setMaySteer] = useState(judgeNewVersion(network.masterList?.[0]?.softwareVersion, STEERS_SINCE));
  /** The user has pressed "Save", so that errors are shown. */
  const [isChecked, setChecked] = useState(false);
  const change = (fields: Partial<HomeWifiForm>) => setForm((currentForm) => ({ ...currentForm, ...fields }));
  const set = (fields: Partial<Ssid>) =>
    setForm((currentForm) => ({ ...currentForm, ssid: { ...currentForm.ssid, ...fields } }));
  const faults = homeFaultsOf(form, otherGroups, before);
  const shownFaults = isChecked ? faults : {};
  const { ssid, g2SsidName, g5SsidName, isDualfrequency } = form;
  const isOpen = ssid.encryptionMode === 'open';
  const isRenamed = !hasSameNames(form, before);
  const hasNewPassword = ssid.password !== before.ssid.password || ssid.encryptionMode !== before.ssid.encryptionMode;

  const changeG2Name = (name: string) =>
    setForm((currentForm) => ({
      ...withName(currentForm, name),
      ...(!isDualfrequency && is5GNameDerived && { g5SsidName: on5G(name) }),
    }));
  const onChangeDualfrequency = (isDual: boolean) => {
    change({ isDualfrequency: isDual, g5SsidName: isDual ? '' : on5G(g2SsidName) });
    setMaySteer(isDual);
  };
  const onG5Blur = () => {
    if (g5SsidName && g5SsidName === g2SsidName) change({ g5SsidName: on5G(g5SsidName) });
  };

  const save = useWrite(
    async () => {
      const details = { type: groupType, relatedRadio: isDualfrequency, isEncryption: ssid.encryptionMode };
      trackEvent(eventRecords.evClickSaveWifi, details);
      await saveHomeWifi(network, fromNimbo, groupType, before, form, earlierTries);
      if (fromNimbo) loadData?.({ name: statusNames[groupType], status: true });
    },
    wifiKey(network),
    () => leaveWifi(network, fromNimbo, !group.isOpen),
  );
  const lookOnly = lookOnlyNote(network, fromNimbo);
  // What the router may have now, also after a save without an answer.
  const base = formBaseline(form, before, earlierTries);
  const isChanged = !hasSameNames(form, base) || !CompareTwoObj(ssid, base.ssid);
  // A failed save may have changed something all the same, for instance switched the Wi-Fi on.
  const hasUnsaved = (isChanged && form !== firstForm) || !!leftoverOf(route.key);
  useHeader({
    title: text,
    subtitle: network.networkName,
    onBack: useWayBack(route, hasUnsaved && !lookOnly && !save.isBusy),
    right:
      Constant.isHomeApp() && group.isOpen && groupType !== 'smart'
        ? {
            label: t('shareHomeApp.wifi'),
            icon: 'qrcode',
            onPress: () => navigateByName('WifiShare', { network, ssidName: before.g2SsidName }),
          }
        : undefined,
  });
  const onSave = () => {
    setChecked(true);
    if (!Object.keys(faults).length) save.run();
  };

  // A Wi-Fi that is new or off has no clients.
  const effectOfSave = group.isOpen
    ? sentences(t('netInfo.homeEffect'), t('EditNetInfo.effectOwn'))
    : t('EditNetInfo.effectNew');
  const effect = save.isBusy && !fromNimbo ? t('EditNetInfo.checking') : effectOfSave;

  return (
    <Screen
      isLocked={save.isBusy}
      isReadOnly={!!lookOnly}
      foot={
        lookOnly ?? (
          <View style={styles.foot}>
            <SaveNote
              faults={shownFaults}
              labels={{
                g2SsidName: t('createNet2.WiFiName'),
                g5SsidName: `${t('createNet2.WiFiName')} (5G)`,
                password: t('createNet2.WiFiPwd'),
              }}
            >
              {effect}
            </SaveNote>
            <Button type="primary" loading={save.isBusy} disabled={group.isOpen && !isChanged} onPress={onSave}>
              {t('createNet2.save')}
            </Button>
          </View>
        )
      }
    >
      {wifis.error ? <StaleNotice error={wifis.error} onRetry={wifis.refetch} /> : null}
      <Rows>
        <SwitchRow
          title={t('createNet.dualfrequency')}
          note={t('netInfo.wifiTips')}
          value={isDualfrequency}
          onChange={onChangeDualfrequency}
        />
      </Rows>
      <Card>
        <Field
          label={`${t('createNet2.WiFiName')}${isDualfrequency ? '' : ' (2.4G)'}`}
          help={isDualfrequency ? undefined : t('netInfo.g2Tips')}
          error={shownFaults.g2SsidName}
        >
          <Input isSsid value={g2SsidName} onChangeText={changeG2Name} clear placeholder={t('createNet2.enterSSID')} />
        </Field>
        {isDualfrequency ? null : (
          <Field label={`${t('createNet2.WiFiName')} (5G)`} help={t('netInfo.g5Tips')} error={shownFaults.g5SsidName}>
            <Input
              isSsid
              value={g5SsidName}
              onChangeText={(name) => change({ g5SsidName: name })}
              onBlur={onG5Blur}
              clear
              placeholder={t('createNet2.enterSSID')}
            />
          </Field>
        )}
        <Field label={t('EditNetInfo.access')}>
          <Segments
            value={isOpen}
            onChange={(open) => set({ encryptionMode: open ? 'open' : PROTECTED })}
            options={[
              { value: false, label: t('EditNetInfo.withPassword') },
              { value: true, label: t('createNet2.wifiOpen') },
            ]}
          />
        </Field>
        {isOpen ? null : (
          <Field label={t('createNet2.WiFiPwd')} help={t('createNet2.inputWiFiPwd')} error={shownFaults.password}>
            <Input value={ssid.password} onChangeText={(password) => set({ password })} secureTextEntry clear />
          </Field>
        )}
      </Card>
      <Rows>
        <SwitchRow
          title={t('netInfo.hideText')}
          note={t('netInfo.hideTips')}
          value={isHidden(ssid)}
          onChange={(on) => set({ ishidden: `${on}` })}
        />
        {isDualfrequency && maySteer ? (
          <SwitchRow
            title={t('netInfo.bandText')}
            note={t('netInfo.bandTips')}
            value={isSteering(ssid)}
            onChange={(on) => set({ bandSelectEnable: `${on}` })}
          />
        ) : null}
        <SwitchRow
          title={t('netInfo.wifi6Text')}
          note={t('netInfo.wifi6Tips')}
          value={isWifi6(ssid)}
          onChange={(on) => set({ axMode: `${on}` })}
        />
      </Rows>
      {before.g2SsidName && (isRenamed || hasNewPassword) ? (
        <NewAccessNotices {...{ network, fromNimbo, isRenamed }} wlanId={ssid.wlanId} />
      ) : null}
    </Screen>
  );
}

const styles = StyleSheet.create({ foot: { gap: space.m } });
