import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { I18n } from '#/core/text/I18n';
import { type FormFault, isLongWifiName, needsOwnPassword, type Wishes } from './newWifi';

type Props = { wishes: Wishes; formFault?: FormFault; onChange: (changes: Partial<Wishes>) => void };

/**
 * The form for a new home's Wi-Fi: its name, its password and, unless that is the same, the router's own password. If
 * the router repeats another Wi-Fi (`upstream`), the form asks for the password of that one. `wishes`: what the user
 * has entered so far.
 */
export function WifiForm({ wishes, formFault, onChange }: Props) {
  const t = I18n.t;
  const { g2WifiName, wifiPassword, isSameWfiPsd, kestroPassword, upstream } = wishes;
  const errorOf = (field: FormFault['field']) => (formFault?.field === field ? formFault.msg : undefined);
  const isOpen = upstream?.authMode === 'OPEN';
  const hasName = !upstream || isLongWifiName(upstream);
  return (
    <>
      <Card>
        {upstream ? (
          <Field label={t('createNet.mainRouterSSid')}>
            <Input value={upstream.ssid} editable={false} />
          </Field>
        ) : null}
        {hasName ? (
          <Field
            label={t('createNet2.WiFiName')}
            required
            help={t(upstream ? 'createNet.wifiNameToLong' : 'createNet.wifiNameTips')}
            error={errorOf('name')}
          >
            <Input
              isSsid
              value={g2WifiName}
              onChangeText={(text) => onChange({ g2WifiName: text })}
              placeholder={t('createNet2.enterSSID')}
            />
          </Field>
        ) : null}
        {isOpen ? null : (
          <Field
            label={t(upstream ? 'createNet.mainRouterWifiPsd' : 'createNet2.WiFiPwd')}
            required
            help={t(upstream ? 'createNet.mainRouterWifiPsdTips' : 'createNet2.inputWiFiPwd')}
            error={errorOf('wifiPassword')}
          >
            <Input
              value={wifiPassword}
              onChangeText={(text) => onChange({ wifiPassword: text })}
              secureTextEntry
              maxLength={63}
            />
          </Field>
        )}
      </Card>
      {isOpen ? null : (
        <Rows>
          <Row
            title={t(upstream ? 'createNet.devPswSameMain' : 'createNet.devPswSame')}
            note={t('createNet.devPasswordNote')}
            several
            chosen={isSameWfiPsd}
            onPress={() => onChange({ isSameWfiPsd: !isSameWfiPsd })}
          />
        </Rows>
      )}
      {needsOwnPassword(wishes) ? (
        <Card>
          <Field
            label={t('createNet.devPassword')}
            required
            help={t('createNet.devicePwdLimitTip')}
            error={errorOf('kestroPassword')}
          >
            <Input
              value={kestroPassword}
              onChangeText={(text) => onChange({ kestroPassword: text })}
              secureTextEntry
              maxLength={31}
              placeholder={t('createNet.devPsdInputTips')}
            />
          </Field>
        </Card>
      ) : null}
    </>
  );
}
