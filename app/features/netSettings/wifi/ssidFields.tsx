import { Field } from '#/components/screen/Field';
import { Segments } from '#/components/screen/Segments';
import { SwitchRow } from '#/components/screen/SwitchRow';
import { I18n } from '#/core/text/I18n';

type Props = { value: boolean; onChange: (value: boolean) => void };

/** Whether a Wi-Fi has addresses of its own. */
export const NatField = ({ value, onChange }: Props) => (
  <Field
    label={I18n.t('EditNetInfo.forwarding')}
    help={I18n.t(value ? 'EditNetInfo.natHelp' : 'EditNetInfo.bridgeHelp')}
  >
    <Segments
      value={value}
      onChange={onChange}
      options={[
        { value: false, label: I18n.t('EditNetInfo.bridge') },
        { value: true, label: 'NAT' },
      ]}
    />
  </Field>
);

export const OpenField = ({ value, onChange }: Props) => (
  <Field label={I18n.t('EditNetInfo.access')}>
    <Segments
      value={value}
      onChange={onChange}
      options={[
        { value: false, label: I18n.t('EditNetInfo.withPassword') },
        { value: true, label: I18n.t('createNet2.openWiFi') },
      ]}
    />
  </Field>
);

export const HideRow = (props: Props) => (
  <SwitchRow title={I18n.t('netInfo.hideText')} note={I18n.t('netInfo.hideTips')} {...props} />
);
