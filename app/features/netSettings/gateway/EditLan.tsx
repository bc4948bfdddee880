/*
 * Lets the user change the gateway's local address and its DHCP range. The outer component reads
 * the ports and, once they are there, hands them to the form, which keeps its own state from then
 * on. Each edit makes a new form object, from which faults, warnings and the state of the save
 * button are worked out again on every render. Saving goes through the checks, then a question if
 * there are warnings, then `saveLan`; the page closes only when that has succeeded.
 */
import { useState } from 'react';
import { Text } from 'react-native';
import { AddressFields, addressKeyboard } from '#/components/form/AddressFields';
import { useHeader } from '#/components/header/useHeader';
import { lookOnlyNote } from '#/components/network/lookOnlyNote';
import { ask } from '#/components/overlay/ask';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { ReadingScreen } from '#/components/screen/ReadingScreen';
import { Rows } from '#/components/screen/Rows';
import { Mendable } from '#/components/screen/recoveryAction';
import { Screen } from '#/components/screen/Screen';
import { SwitchRow } from '#/components/screen/SwitchRow';
import { useWayBack } from '#/components/screen/useWayBack';
import { type } from '#/components/theme';
import { useFormBaseline } from '#/core/changes/useFormBaseline';
import { useWrite } from '#/core/changes/useWrite';
import { refreshNetInfoDetail } from '#/core/helpers/refreshScreens';
import { toast } from '#/core/helpers/toast';
import { back, replace, type ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { userLogConfig } from '#/core/telemetry/userLog';
import { userLogData } from '#/core/telemetry/userLogData';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { useBoundOnly } from '#/model/clients/useBoundOnly';
import type { WanLanConfig } from '#/services/device/wanLan';
import { hasNoRouter, readGatewaySettings } from './gatewayConfig';
import {
  isInside,
  isSameLan,
  lanFaults,
  lanFormOf,
  largestPool,
  warningsOf,
  withMovedStart,
  withStart,
} from './lanForm';
import { SaveFoot } from './SaveFoot';
import { type FormerLans, newAddress, saveLan } from './saveLan';
import { useVlanRanges } from './vlanRanges';

type Props = ScreenProps<'EditLan'>;

const headOf = ({ params }: Props['route']) => ({
  title: I18n.t('createNet.lanSetting'),
  subtitle: params.network.networkName,
});

/**
 * Reads the gateway's address and the addresses that it gives out to clients, and shows a form for them. If the network
 * has no router of its own, it offers the page for the Internet line instead.
 */
export default function EditLan({ route }: Props) {
  const { network, fromNimbo = false } = route.params;
  useHeader(headOf(route));
  // `route.key` is part of the key, so each opening of the page has a read of its own.
  const query = useRead(['lan', network.lnid, route.key], async () => {
    // Comes before the request, so a network without a router gets the offer without its gateway
    // being asked.
    if (hasNoRouter(network)) {
      // `replace` takes this page off the stack, so going back from the Internet line does not
      // lead here again.
      const openLine = () => replace('EditNetAccount', { network, fromNimbo });
      throw new Mendable(I18n.t('createNet.lanOfOthers'), I18n.t('toolkit.wanSet'), openLine);
    }
    const { network: ports } = await readGatewaySettings({ network, fromNimbo }, ['network']);
    // The form is built from the first LAN entry, so an answer without one counts as a failed
    // read.
    if (!ports.lan?.[0]) throw new Error(I18n.t('createNet.checknetOk'));
    return ports;
  });
  // A network without a router is no failed read, so it gets the plain title.
  const title = I18n.t(query.error instanceof Mendable ? 'createNet.lanSetting' : 'createNet.lanSetError');
  return (
    <ReadingScreen query={query} failure={title}>
      {(ports) => <LanForm route={route} ports={ports} />}
    </ReadingScreen>
  );
}

/** Shows a form for the gateway's address in the local network, and for the addresses that it gives out to clients. */
function LanForm({ route, ports }: { route: Props['route']; ports: WanLanConfig }) {
  const t = I18n.t;
  const { network, fromNimbo = false } = route.params;
  // Holds on to the ports of the first render. If new ones came in while the user types, the
  // checks would otherwise compare with other values than the form began with.
  const [openedPorts] = useState(ports);
  const isBoundOnly = useBoundOnly(network);
  const [before] = useState(() => lanFormOf(openedPorts.lan?.[0]));
  const [form, setForm] = useState(before);
  // `base` is `before`, except for fields that a failed save has changed and the user has changed back: the gateway may
  // have stored them.
  const { base, noteTry } = useFormBaseline(form, before);
  // `saveLan` notes here which addresses the gateway had before, also for another try.
  const [formerLans] = useState<FormerLans>([]);
  // Faults stay hidden until the first attempt to save, so nobody is corrected while still typing.
  const [isChecked, setChecked] = useState(false);
  // Builds on the latest state and not on the one of this render, so two changes in quick
  // succession do not undo each other.
  const change = (fields: Partial<typeof form>) => setForm((currentForm) => ({ ...currentForm, ...fields }));
  // Worked out on every render, also while hidden, because `onSave` relies on it.
  const faults = lanFaults(form, before, openedPorts, useVlanRanges(network));
  const shownFaults = isChecked ? faults : {};
  const [firstFault] = Object.values(shownFaults);
  // Compared with `base`, not `before`: after a failed save the gateway may already have the new
  // address, and changing back is then a move as well.
  const movesTo = newAddress(form, base);
  const leavesRange = !isInside(base.ip, form);

  const [fault, setFault] = useState<string>();
  /**
   * Sends the form to the gateway (its own address, and the addresses that it gives out to clients), then closes it. If
   * the gateway's own address changes, the network's page is read again.
   */
  const save = useWrite(
    async () => {
      // Must come before the write: if that fails, the baseline has to know which values may have
      // reached the gateway.
      noteTry();
      trackEvent(eventRecords.ChangeLanSet, undefined, { network, fromNimbo });
      const { toolBox } = userLogData;
      userLogConfig(toolBox, toolBox.lanConfigFinish, network.nimboGroupId, network.lnid);
      await saveLan({ network, fromNimbo }, form, base, formerLans);
      // Reached only if `saveLan` has not thrown, so a failed move does not make the network's
      // page read again.
      if (movesTo) refreshNetInfoDetail(fromNimbo);
    },
    [],
    () => {
      toast.success(t('createNet.configOk'));
      back(route);
    },
    { name: `lan ${network.lnid}`, setFault },
  );
  // Serves twice: as the note in place of the save button, and as the sign that the fields are
  // locked.
  const lookOnly = lookOnlyNote(network, fromNimbo);
  // Suppose the lease was 120, a save with 60 failed, and the user types 120 again. The form
  // equals `before` but not `base`, so it can still be saved, which puts 120 back.
  const isChanged = !isSameLan(form, base);
  // Replaces the header that the outer component has set, adding a way back that takes unsaved
  // changes into account. It does not do so for a user who can only look, nor while a save is
  // running.
  useHeader({ ...headOf(route), onBack: useWayBack(route, isChanged && !lookOnly && !save.isBusy) });

  const onSave = () => {
    setChecked(true);
    // Uses `faults` and not `shownFaults`: `setChecked` takes effect with the next render, so on
    // the first attempt `shownFaults` is still empty.
    if (Object.keys(faults).length) return;
    const warnings = warningsOf(form, base, isBoundOnly);
    // Without warnings it saves at once. Otherwise only the second button of the question starts
    // the write, and cancelling leaves the form as it is.
    if (!warnings.length) return save.run();
    ask({
      title: t(leavesRange ? 'createNet.moveLan' : 'createNet.changeLan'),
      message: warnings.join('\n\n'),
      buttons: [
        { text: t('common.cancel'), style: 'cancel' },
        { text: t('createNet.changeIt'), onPress: () => save.run() },
      ],
    });
  };
  // Follows the address, mask and start as they are typed. While they leave no room for a pool,
  // the hint with the upper limit is left out.
  const most = largestPool(form);
  return (
    <Screen
      isLocked={save.isBusy}
      isReadOnly={!!lookOnly}
      foot={
        lookOnly ?? (
          <SaveFoot
            fault={firstFault ?? fault}
            note={save.isBusy && movesTo ? t('createNet.movingLan') : undefined}
            isBusy={save.isBusy}
            disabled={!isChanged}
            onSave={onSave}
          />
        )
      }
    >
      <Card>
        <AddressFields
          value={{ ip: form.ip, mask: form.mask }}
          isChecked={isChecked}
          onChange={({ ip, mask }) => setForm((currentForm) => withMovedStart({ ...currentForm, ip, mask }, before))}
        />
      </Card>
      <Rows note={form.hasDhcp ? undefined : t('createNet.dhcpOffNote')}>
        <SwitchRow
          title={t('createNet.dhcpServer')}
          note={t('createNet.dhcpServerNote')}
          value={form.hasDhcp}
          onChange={(open) => change({ hasDhcp: open })}
        />
      </Rows>
      {form.hasDhcp ? (
        <Card>
          <Field label={t('createNet.beginIP')} error={shownFaults.start}>
            <Input
              value={form.start}
              onChangeText={(text) => setForm((currentForm) => withStart(currentForm, text.trim()))}
              placeholder="192.168.1.2"
              keyboardType={addressKeyboard}
            />
          </Field>
          <Field
            label={t('createNet.ipNumber')}
            help={most > 0 ? t('createNet.upTo', { most }) : undefined}
            error={shownFaults.addressCount}
          >
            <Input
              value={form.addressCount}
              onChangeText={(number) => change({ addressCount: number })}
              keyboardType="number-pad"
            />
          </Field>
          <Field label={t('createNet.addressLease')} error={shownFaults.lease}>
            <Input
              value={form.lease}
              onChangeText={(lease) => change({ lease })}
              keyboardType="number-pad"
              unit={t('common.minute')}
            />
          </Field>
        </Card>
      ) : null}
      {leavesRange ? <Text style={type.note}>{t('createNet.lanNote')}</Text> : null}
    </Screen>
  );
}
