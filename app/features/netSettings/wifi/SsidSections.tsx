import { Text } from 'react-native';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { Rows } from '#/components/screen/Rows';
import { Segments } from '#/components/screen/Segments';
import { SwitchRow } from '#/components/screen/SwitchRow';
import { type } from '#/components/theme';
import { Constant } from '#/core/constants/Constant';
import { I18n } from '#/core/text/I18n';
import { reservesGuestNumber } from '#/model/settings/ssidNumbers';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { Ssid } from '#/services/device/wireless';
import { HideRow, OpenField } from './ssidFields';
import { hasIdeograph, isPpsk, type SsidForm } from './ssidForm';
import { isFactoryName, isGuestSsid, mayDelete } from './ssids';

type Props = {
  form: SsidForm;
  change: (fields: Partial<SsidForm>) => void;
  /** The errors that the user sees. */
  faults: { [Name in keyof SsidForm]?: string };
};

/**
 * Shows the fields for how people join a Wi-Fi: its name, password and band. `ssid`: the Wi-Fi when the form was
 * opened; missing for a new one. If each person has his own key (PPSK), there is no common password.
 */
export function AccessCard({ ssid, form, change, faults }: Props & { ssid?: Ssid }) {
  const t = I18n.t;
  /** Changes the name. A new device's Wi-Fi is open: once the user renames it, the form asks for a password, too. */
  const changeName = (ssidName: string) => change({ ssidName, ...(isFactoryName(form.ssidName) && { open: false }) });
  return (
    <Card>
      <Field label={t('common.name')} error={faults.ssidName}>
        <Input isSsid value={form.ssidName} onChangeText={changeName} autoCorrect={false} />
      </Field>
      {hasIdeograph(form.ssidName) ? (
        <Field label={t('EditNetInfo.encoding')} help={t('EditNetInfo.encodingHelp')}>
          <Segments
            value={form.ssidEncode}
            onChange={(ssidEncode) => change({ ssidEncode })}
            options={[
              { value: 'utf-8', label: 'UTF-8' },
              { value: 'gbk', label: 'GBK' },
            ]}
          />
        </Field>
      ) : null}
      {isPpsk(ssid) ? (
        <Text style={type.note}>{t('EditNetInfo.ownKeys')}</Text>
      ) : (
        <>
          <OpenField value={form.open} onChange={(open) => change({ open })} />
          {form.open ? null : (
            <Field label={t('common.password')} help={t('customizeScene.wifiPwdFormat')} error={faults.password}>
              <Input value={form.password} onChangeText={(password) => change({ password })} secureTextEntry />
            </Field>
          )}
        </>
      )}
      <Field label={t('EditNetInfo.band')} error={faults.relatedRadio}>
        <Segments
          value={form.relatedRadio}
          onChange={(relatedRadio) => change({ relatedRadio })}
          disabled={form.isGuest}
          options={[
            { value: '1,2', label: t('EditNetInfo.bothBands') },
            { value: '1', label: '2.4 GHz' },
            { value: '2', label: '5 GHz' },
          ]}
        />
      </Field>
    </Card>
  );
}

type SwitchesProps = Omit<Props, 'faults'> & {
  network: NetworkRecord;
  ssidList: Ssid[];
  /** As it was opened; missing for a new one. */
  ssid?: Ssid;
  /** The form when it was opened. */
  firstForm: SsidForm;
};

/** Returns why the Wi-Fi can't be given to guests, or taken from them, or undefined. */
const whyGuestsStay = ({ network, ssidList, ssid, firstForm }: SwitchesProps) => {
  if (!ssid && firstForm.isGuest) return 'wifi.onlyGuestsLeft';
  if (firstForm.isGuest) return 'EditNetInfo.guestNote';
  if (ssidList.some((otherSsid) => isGuestSsid(network, otherSsid))) return 'wifi.onlyOneGuestWifi';
  return ssid && !mayDelete(network, ssidList, ssid) ? 'netInfo.deleteAllNetTip' : undefined;
};

/**
 * Shows the switches of a Wi-Fi: whether it is on, is only for guests, is hidden, moves clients to the better band and
 * uses the standard Wi-Fi 6.
 */
export function Switches(props: SwitchesProps) {
  const { network, firstForm, form, change } = props;
  const t = I18n.t;
  const lockedNote = whyGuestsStay(props);
  // Only the international editions let the user switch off a Wi-Fi that is on.
  const canSwitch = Constant.isIntlVersion() || !firstForm.enable;
  return (
    <Rows>
      {canSwitch ? (
        <SwitchRow title={t('EditNetInfo.enable')} value={form.enable} onChange={(enable) => change({ enable })} />
      ) : null}
      {reservesGuestNumber(network) ? (
        <SwitchRow
          title={t('netInfo.guestWifi')}
          note={t(lockedNote ?? 'EditNetInfo.guestNote')}
          value={form.isGuest}
          disabled={!!lockedNote}
          onChange={(isGuest) => change({ isGuest, ...(isGuest && { relatedRadio: '1,2' }) })}
        />
      ) : null}
      <HideRow value={form.ishidden} onChange={(ishidden) => change({ ishidden })} />
      {form.relatedRadio === '1,2' ? (
        <SwitchRow
          title={t('netInfo.bandText')}
          note={t('EditNetInfo.steeringNote')}
          value={form.bandSelectEnable}
          onChange={(bandSelectEnable) => change({ bandSelectEnable })}
        />
      ) : null}
      <SwitchRow
        title="Wi-Fi 6"
        note={t('netInfo.wifi6Tips')}
        value={form.wifi6Enable}
        onChange={(wifi6Enable) => change({ wifi6Enable })}
      />
    </Rows>
  );
}

/** Shows the fields that limit the speed of a Wi-Fi's clients, for each client and for all together. */
export function Limits({ form, change, faults }: Props) {
  const t = I18n.t;
  const rate = (name: 'upRate' | 'downRate' | 'wlanUpRate' | 'wlanDownRate', label: string) => (
    <Field label={label} error={faults[name]}>
      <Input
        value={form[name]}
        onChangeText={(text) => change({ [name]: text })}
        keyboardType="decimal-pad"
        placeholder={t('EditNetInfo.noLimit')}
        unit="Mbps"
      />
    </Field>
  );
  const [up, down] = [t('EditNetInfo.upload'), t('EditNetInfo.download')];
  return (
    <>
      <Rows>
        <SwitchRow
          title={t('EditNetInfo.limitEach')}
          value={form.qosEnable}
          onChange={(qosEnable) => change({ qosEnable })}
        />
        <SwitchRow
          title={t('EditNetInfo.limitAll')}
          value={form.wlanQosEnable}
          onChange={(wlanQosEnable) => change({ wlanQosEnable })}
        />
      </Rows>
      {form.qosEnable ? (
        <Card title={t('EditNetInfo.limitEach')}>
          {rate('downRate', down)}
          {rate('upRate', up)}
        </Card>
      ) : null}
      {form.wlanQosEnable ? (
        <Card title={t('EditNetInfo.limitAll')}>
          {rate('wlanDownRate', down)}
          {rate('wlanUpRate', up)}
        </Card>
      ) : null}
    </>
  );
}
