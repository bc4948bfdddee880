import { useState } from 'react';
import { Text } from 'react-native';
import { Select } from '#/components/form/Select';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Segments } from '#/components/screen/Segments';
import { SwitchRow } from '#/components/screen/SwitchRow';
import { type } from '#/components/theme';
import { I18n } from '#/core/text/I18n';
import { lineName } from './lines';
import type { Sharing } from './linesForm';

type Props = {
  sharing: Sharing;
  /** The providers to choose from. Without them, traffic can't be divided by provider. */
  providers?: string[];
  onChange: (fields: Partial<Sharing>) => void;
};

const withEntry = <T,>(list: T[], at: number, entry: T) => list.map((one, i) => (i === at ? entry : one));

/** How several lines share the traffic. */
export function SharingCards({ sharing, providers, onChange }: Props) {
  const t = I18n.t;
  const [isOpen, setOpen] = useState(false);
  const [wasOff] = useState(!sharing.isOn);
  const { isOn, mode, policy, weights, isMain, byProvider, providers: chosen } = sharing;
  const isMaster = mode === 'master';
  return (
    <>
      <Rows>
        {wasOff ? (
          <SwitchRow
            title={t('sceneApply.netMllb')}
            note={t('sceneApply.netMllbNote')}
            value={isOn}
            onChange={(now) => onChange({ isOn: now })}
          />
        ) : null}
        <Row
          title={t('createNet.ispLoadConfig')}
          note={isOn ? t(isMaster ? 'createNet.backupModeNote' : 'createNet.loadBalanceNote') : undefined}
          onPress={() => setOpen(!isOpen)}
          unfolded={isOpen}
        />
      </Rows>
      {isOpen ? (
        <>
          <Card>
            <Field label={t('createNet.loadBalanceMode')}>
              <Segments
                value={mode}
                onChange={(now) => onChange({ mode: now })}
                options={[
                  { value: 'weight', label: t('createNet.byWeight') },
                  { value: 'master', label: t('createNet.mainAndBackup') },
                ]}
              />
            </Field>
            <Field label={t('createNet.flowBalancePolicy')} help={t('createNet.baseSrcIpPolicyNote')}>
              <Segments
                value={policy}
                onChange={(now) => onChange({ policy: now })}
                options={[
                  { value: 'session', label: t('createNet.bySession') },
                  { value: 'sip', label: t('createNet.byDevice') },
                ]}
              />
            </Field>
          </Card>
          <Card title={t('createNet.flowWeightRate')}>
            <Text style={type.note}>{t('createNet.weightNote')}</Text>
            {weights.map((weight, at) => (
              <Field key={lineName(at)} label={lineName(at)}>
                {isMaster ? (
                  <Segments
                    value={!!isMain[at]}
                    onChange={(now) => onChange({ isMain: withEntry(isMain, at, now) })}
                    options={[
                      { value: true, label: t('createNet.mainInterface') },
                      { value: false, label: t('createNet.backupIntf') },
                    ]}
                  />
                ) : null}
                <Input
                  value={weight}
                  onChangeText={(text) => onChange({ weights: withEntry(weights, at, text.replace(/\D/g, '')) })}
                  placeholder="1-10000"
                  keyboardType="number-pad"
                  maxLength={5}
                />
              </Field>
            ))}
          </Card>
          {providers ? (
            <Rows>
              <SwitchRow
                title={t('createNet.openDbRouter')}
                note={t('createNet.advoidCarrierAccess')}
                value={byProvider}
                onChange={(now) => onChange({ byProvider: now })}
              />
              {byProvider
                ? chosen.map((provider, at) => (
                    <Row
                      key={lineName(at)}
                      title={t('createNet.selectRightCarrier', { wan: lineName(at) })}
                      control={
                        <Select
                          value={provider}
                          placeholder={t('common.choose')}
                          onChange={(now) => onChange({ providers: withEntry(chosen, at, `${now}`) })}
                        >
                          {providers.map((one) => (
                            <Select.Option key={one} value={one}>
                              {one}
                            </Select.Option>
                          ))}
                        </Select>
                      }
                    />
                  ))
                : null}
            </Rows>
          ) : null}
        </>
      ) : null}
    </>
  );
}
