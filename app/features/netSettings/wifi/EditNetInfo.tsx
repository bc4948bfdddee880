/*
 * Edits one SSID by comparing a form with the entry as it was opened. Changes, faults and warnings
 * are worked out again from the form on each render, while the opened entry and `draft` stay the
 * same objects for as long as the screen lives. Both writes, saving and deleting, get that
 * `draft`, so a further try knows of the earlier ones. Each write reports its success and then
 * leaves the screen, and while one runs the other can't be started.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { BoundOnlyNotice } from '#/components/network/BoundOnlyNotice';
import { lookOnlyNote } from '#/components/network/lookOnlyNote';
import { NewAccessNotices } from '#/components/network/NewAccessNotices';
import { askBefore } from '#/components/overlay/askBefore';
import { askToSave } from '#/components/overlay/askToConfirm';
import { tell } from '#/components/overlay/tell';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { Reading } from '#/components/screen/Reading';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { useWayBack } from '#/components/screen/useWayBack';
import { space } from '#/components/theme';
import { noteIfAnswered } from '#/core/changes/noteIfAnswered';
import { useWrite } from '#/core/changes/useWrite';
import { Constant } from '#/core/constants/Constant';
import type { ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { userLogConfig } from '#/core/telemetry/userLog';
import { userLogData } from '#/core/telemetry/userLogData';
import { I18n } from '#/core/text/I18n';
import { listed, sentences } from '#/core/text/phrases';
import { useRead } from '#/core/useRead';
import { isKumaApOnline } from '#/model/catalog/deviceKinds';
import { wifiKey } from '#/model/readKeys';
import { wanQuestionFor } from '#/model/scene/readWanVlans';
import { useWanVlans } from '#/model/scene/useWanVlans';
import { getWirelessPortalInfo } from '#/model/settings/portal';
import { isSsidOff } from '#/model/settings/ssidSigns';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { NetworkTarget } from '#/model/store/NetworkTarget';
import type { Ssid } from '#/services/device/wireless';
import { GuestsNotice } from './GuestsNotice';
import { nameNetworksLeftByGuests } from './guestVlans';
import { leaveWifi } from './leaveWifi';
import { SaveNote } from './SaveNote';
import { SharedLimitNotice } from './SharedLimitNotice';
import { AccessCard, Limits, Switches } from './SsidSections';
import { deleteSsid, type SsidDraft, saveSsid, withForm } from './saveSsid';
import { NatField } from './ssidFields';
import { changesOf, faultsOf, formOf, hasNewAccess, mayUseNat, newForm, type SsidForm } from './ssidForm';
import { isForGuests, isGuestSsid, isHomeRouter, isOnlyForGuests, mayDelete } from './ssids';
import { isUnfinished } from './wifiFormState';

type Operation = 'add' | 'edit' | 'delete';

/**
 * Call it only after the write has succeeded. The tracked event has the same text for `edit` and
 * `delete`; only the user log tells the two apart.
 */
const reportChange = (operation: Operation, { network, fromNimbo }: NetworkTarget) => {
  const details = {
    motion: I18n.t(operation === 'add' ? 'netInfo.create' : 'netInfo.updateOrDelete'),
    localOrNimbo: I18n.t(fromNimbo ? 'netInfo.remote' : 'netInfo.native'),
  };
  trackEvent(eventRecords.evSetSsidSuccess, details, { network, fromNimbo });
  const { wirelessConfig } = userLogData;
  const { wifiNew, wifiSave, wifiDelete } = wirelessConfig;
  const event = { add: wifiNew, edit: wifiSave, delete: wifiDelete }[operation];
  userLogConfig(wirelessConfig, event, network.nimboGroupId, network.lnid);
};

/**
 * Shows a form for a Wi-Fi of the network, or for a new one: its name, password, bands, VLAN and speed limits. The user
 * can save it or delete the Wi-Fi. Warns about what the change means for clients and other Wi-Fis. If the user may only
 * look, says why.
 */
export default function EditNetInfo({ route }: ScreenProps<'EditNetInfo'>) {
  const t = I18n.t;
  // Without an index the lookup at -1 finds nothing, so it can't pick the first entry by mistake.
  const { network, fromNimbo, ssidList, isEdit, index = -1 } = route.params;
  const isIntl = Constant.isIntlVersion();
  const isHome = isHomeRouter(network);
  // Kept in state so that the form is always compared with the entry the screen was opened with,
  // also if the route's parameters change.
  const [ssid] = useState(isEdit ? ssidList[index] : undefined);
  const [before] = useState(ssid && formOf(ssid, isGuestSsid(network, ssid)));
  // Has no setter on purpose: the comparison, saving and deleting must all see the same object,
  // and changing it doesn't render the screen.
  const [draft] = useState<SsidDraft>({ ssid, before, earlierTries: [] });
  // On a home router a new Wi-Fi starts from the first SSID in the list. If only guest Wi-Fis can
  // be added, it starts as one. The object itself matters too: the way back checks whether `form`
  // is still this one.
  const [firstForm] = useState(
    before ?? {
      ...newForm(isHome ? ssidList[0] : undefined),
      ...(isOnlyForGuests(network, ssidList) && { isGuest: true }),
    },
  );
  const [form, setForm] = useState(firstForm);
  /** The user has pressed "Save", so that errors are shown. */
  const [isChecked, setChecked] = useState(false);
  // Builds on the latest form rather than the rendered one, so two changes in a row don't undo
  // each other.
  const change = (fields: Partial<SsidForm>) => setForm((currentForm) => ({ ...currentForm, ...fields }));

  // Earlier tries count as well as `before`: after a try that failed halfway, the network may hold
  // values from either.
  const changes = changesOf(form, before, fromNimbo, draft.earlierTries);
  const wanVlans = useWanVlans(network);
  // Worked out even before the first press on "Save", because `onSave` needs them. Only
  // `shownFaults` waits for that press.
  const faults = faultsOf(form, ssid, ssidList, wanVlans);
  const shownFaults = isChecked ? faults : {};

  // Compares the objects and not the names, so another entry with the same name stays in the list.
  const otherSsids = ssidList.filter((otherSsid) => otherSsid !== ssid);
  // An existing Wi-Fi can be for guests by the network's rules even if the form's switch is off.
  const isGuest = form.isGuest || (!!ssid && isForGuests(network, ssid));
  // A function, since `withForm` may throw for a form that can't be saved yet. `nameReplacedSsids`
  // calls it where that is caught, and only for a home router.
  const nextSsids = () => withForm(network, ssidList, draft, form, changes);
  const replacedNote = isHome ? nameReplacedSsids(otherSsids, nextSsids) : '';
  const keys = wifiKey(network);
  const save = useWrite(
    async () => {
      // If this throws, the line below is skipped, so a failed save isn't reported as a success.
      await noteIfAnswered(draft, saveSsid(network, fromNimbo, draft, form));
      reportChange(isEdit ? 'edit' : 'add', { network, fromNimbo });
    },
    keys,
    () => leaveWifi(network, fromNimbo, !ssid && form.enable),
  );
  const remove = useWrite(
    async (removedSsid: Ssid) => {
      await noteIfAnswered(draft, deleteSsid(network, fromNimbo, removedSsid, draft));
      reportChange('delete', { network, fromNimbo });
    },
    keys,
    () => leaveWifi(network, fromNimbo),
  );
  // Either write locks the whole screen, so a Wi-Fi can't be saved while it is being deleted.
  const isBusy = save.isBusy || remove.isBusy;
  const lookOnly = lookOnlyNote(network, fromNimbo);
  /** Always true for a new Wi-Fi: it may be saved as it is. */
  const isChanged = !!Object.keys(changes).length;

  /**
   * Asks the user whether to delete the Wi-Fi, and deletes it if he confirms. If it is the last one that isn't for
   * guests, only tells him that it has to stay.
   */
  const onPressDelete = (removedSsid: Ssid) => {
    // Counts the press itself, so it comes before the check and also covers Wi-Fis that have to
    // stay.
    trackEvent(
      eventRecords.evClickDeletSsid,
      { localOrNimbo: t(fromNimbo ? 'EditNetInfo.remoteDesc' : 'EditNetInfo.localDesc') },
      { network, fromNimbo },
    );
    if (!mayDelete(network, ssidList, removedSsid)) return tell('common.notice', t('netInfo.deleteAllNetTip'));
    askBefore(
      {
        title: t('netInfo.deleteWifi', { name: removedSsid.ssidName }),
        message: sentences(
          t('netInfo.deleteWifiTip'),
          nameNetworksLeftByGuests(network, removedSsid, otherSsids),
          t('EditNetInfo.joinsAnother'),
        ),
        stay: t('netInfo.think'),
      },
      () => remove.run(removedSsid),
    );
  };
  // The way back depends on the state. During a write it gets false. A half-made Wi-Fi goes before
  // all else, even before the look-only case. A new Wi-Fi always has changes, so `form !==
  // firstForm` is needed to let the user leave an untouched form like an unchanged one.
  useHeader({
    title: t(isEdit ? 'EditNetInfo.netConfigDesc' : 'netInfo.addNewWiFi'),
    subtitle: network.networkName,
    onBack: useWayBack(
      route,
      !isBusy && (isUnfinished(draft) ? 'halfMade' : isChanged && !lookOnly && form !== firstForm),
    ),
    right: ssid &&
      !lookOnly && {
        label: t('common.delete'),
        icon: 'delete',
        onPress: () => onPressDelete(ssid),
        disabled: isBusy,
      },
  });

  // Checks `faults` and not `shownFaults`, which is still empty at the first press because
  // `setChecked` only takes effect with the next render. The write isn't started here but handed
  // to `askToSave`, with a question that depends on the old and the new VLAN.
  const onSave = () => {
    setChecked(true);
    if (Object.keys(faults).length) return;
    trackEvent(eventRecords.evClickSetSsid, { isEdit }, { network, fromNimbo });
    askToSave(wanQuestionFor(wanVlans, form.vlanId, before?.vlanId), save.run);
  };

  // The look-only text takes the place of the note and the button. The NAT field depends on
  // `firstForm`, so it doesn't vanish while the user edits. The notices test whether a field is in
  // `changes` and not its value, so a VLAN that was emptied brings them up too.
  return (
    <Screen
      isLocked={isBusy}
      isReadOnly={!!lookOnly}
      foot={
        lookOnly ?? (
          <View style={styles.foot}>
            {isChanged || (isBusy && !fromNimbo) ? (
              <SaveNote
                faults={shownFaults}
                labels={{
                  ssidName: t('common.name'),
                  password: t('common.password'),
                  relatedRadio: t('EditNetInfo.band'),
                  vlanId: 'VLAN',
                  downRate: t('EditNetInfo.limitEach'),
                  upRate: t('EditNetInfo.limitEach'),
                  wlanDownRate: t('EditNetInfo.limitAll'),
                  wlanUpRate: t('EditNetInfo.limitAll'),
                }}
              >
                {isBusy && !fromNimbo
                  ? t('EditNetInfo.checking')
                  : sentences(effectOf(changes, before), replacedNote, t('EditNetInfo.effectOwn'))}
              </SaveNote>
            ) : null}
            <Button type="primary" loading={isBusy} disabled={isBusy || !isChanged} onPress={onSave}>
              {t('common.save')}
            </Button>
          </View>
        )
      }
    >
      <AccessCard {...{ ssid, form, change }} faults={shownFaults} />
      <Switches {...{ network, ssidList, ssid, firstForm, form, change }} />
      {isIntl ? <Limits {...{ form, change, faults: shownFaults }} /> : null}
      <Card>
        {isIntl && mayUseNat(firstForm) ? (
          <NatField value={form.isNat} onChange={(isNat) => change({ isNat })} />
        ) : null}
        <Field label="VLAN" help={t('EditNetInfo.vlanHelp')} error={shownFaults.vlanId}>
          <Input value={form.vlanId} onChangeText={(vlanId) => change({ vlanId })} keyboardType="number-pad" />
        </Field>
      </Card>
      {ssid && hasNewAccess(changes) ? (
        <NewAccessNotices {...{ network, fromNimbo }} wlanId={ssid.wlanId} isRenamed={'ssidName' in changes} />
      ) : null}
      {'vlanId' in changes ? (
        <>
          <BoundOnlyNotice network={network} />
          <SharedLimitNotice {...{ network, ssid }} vlan={form.vlanId} />
        </>
      ) : null}
      {'vlanId' in changes || 'isGuest' in changes ? (
        <GuestsNotice {...{ network, ssid, otherSsids }} form={{ ...form, isGuest }} />
      ) : null}
      {isIntl && fromNimbo && ssid && isKumaApOnline(network) ? <Portal network={network} ssid={ssid} /> : null}
    </Screen>
  );
}

/**
 * Says which other SSIDs a home router deletes for this one. Empty if none. `nextSsids`: makes the list after saving,
 * or throws if the form can't be saved.
 */
const nameReplacedSsids = (otherSsids: Ssid[], nextSsids: () => Ssid[]) => {
  // This runs while the user is still typing, so a form that can't be saved is normal here and
  // must not break the screen.
  try {
    const nextNames = nextSsids().map(({ ssidName }) => ssidName);
    // If the others are A and B, and the list after saving has C and B, then A is named. Names are
    // compared, because the new list may hold new objects.
    const replacedNames = otherSsids.map(({ ssidName }) => ssidName).filter((name) => !nextNames.includes(name));
    return replacedNames.length ? I18n.t('EditNetInfo.replaces', { names: listed(replacedNames) }) : '';
  } catch {
    return '';
  }
};

/** What saving does to the people on the network. */
const effectOf = (changes: Partial<Ssid>, before?: SsidForm) => {
  // No former name means a new Wi-Fi. Being switched off is checked before new access: if the user
  // changes the password and switches the Wi-Fi off in one go, the note speaks only of switching
  // off.
  const name = before?.ssidName;
  if (!name) return I18n.t('EditNetInfo.effectNew');
  if (isSsidOff(changes)) return I18n.t('EditNetInfo.effectOff', { name });
  return I18n.t(hasNewAccess(changes) ? 'EditNetInfo.effectAccess' : 'EditNetInfo.effectChange', { name });
};

const NO_PORTAL_CODE = 1005;

/** Shows whether this Wi-Fi has a portal, the page that guests see before they get into the Internet. */
function Portal({ network, ssid }: { network: NetworkRecord; ssid: Ssid }) {
  // The SSID's id is turned into a number once, so that the read's key and the request use the
  // same value.
  const t = I18n.t;
  const wlanId = Number(ssid.wlanId);
  const query = useRead(['portal', network.lnid, wlanId], async () => {
    const { success, code, msg, zonePo } = await getWirelessPortalInfo(network, wlanId);
    // That code is an answer and not a failure: the Wi-Fi has no portal, and the row shows it as
    // off. Any other failure is thrown, so that `Reading` shows an error instead of a wrong "off".
    if (!success && code !== NO_PORTAL_CODE) throw new Error(msg);
    return { zonePo };
  });
  return (
    <Reading query={query} failure={t('WifiSettingIntl.ssidDetailFailed')}>
      {({ zonePo }) => (
        <Rows>
          <Row title={t('EditNetInfo.portal')} value={t(zonePo?.portalId ? 'common.on' : 'EditNetInfo.off')} />
        </Rows>
      )}
    </Reading>
  );
}

const styles = StyleSheet.create({ foot: { gap: space.m } });
