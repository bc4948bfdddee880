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

const withEntry = <T,>(list: T[], index: number, entry: T) =>
  list.map((item, position) => (position === index ? entry : item));

/**
 * Lets the user set the share of the traffic for each Internet line and, in the mode "master", whether the line only
 * serves as a backup.
 */
const WeightCard = ({ sharing: { mode, weights, isMain }, onChange }: Omit<Props, 'providers'>) => (
  <Card title={I18n.t('createNet.flowWeightRate')}>
    <Text style={type.note}>{I18n.t('createNet.weightNote')}</Text>
    {weights.map((weight, index) => (
      <Field key={lineName(index)} label={lineName(index)}>
        {mode === 'master' ? (
          <Segments
            value={!!isMain[index]}
            onChange={(isChosen) => onChange({ isMain: withEntry(isMain, index, isChosen) })}
            options={[
              { value: true, label: I18n.t('createNet.mainInterface') },
              { value: false, label: I18n.t('createNet.backupIntf') },
            ]}
          />
        ) : null}
        <Input
          value={weight}
          onChangeText={(text) => onChange({ weights: withEntry(weights, index, text.replace(/\D/g, '')) })}
          placeholder="1-10000"
          keyboardType="number-pad"
          maxLength={5}
        />
      </Field>
    ))}
  </Card>
);

/**
 * Lets the user say which provider each Internet line belongs to, and whether traffic to a provider's addresses uses
 * its line.
 */
const ProviderRows = ({ sharing, providers, onChange }: Required<Props>) => {
  const { byProvider, providers: chosenProviders } = sharing;
  const options = providers.map((name) => (
    <Select.Option key={name} value={name}>
      {name}
    </Select.Option>
  ));
  const rows = chosenProviders.map((provider, index) => (
    <Row
      key={lineName(index)}
      title={I18n.t('createNet.selectRightCarrier', { wan: lineName(index) })}
      control={
        <Select
          value={provider}
          placeholder={I18n.t('common.choose')}
          onChange={(name) => onChange({ providers: withEntry(chosenProviders, index, `${name}`) })}
        >
          {options}
        </Select>
      }
    />
  ));
  return (
    <Rows>
      <SwitchRow
        title={I18n.t('createNet.openDbRouter')}
        note={I18n.t('createNet.advoidCarrierAccess')}
        value={byProvider}
        onChange={(isChosen) => onChange({ byProvider: isChosen })}
      />
      {byProvider ? rows : null}
    </Rows>
  );
};

/**
 * Lets the user set how several Internet lines share the traffic: by weight, or with some of them as a backup, and
 * which provider's addresses use which line. If they already share it when the form opens, that can't be switched
 * off.
 */
export function SharingCards({ sharing, providers, onChange }: Props) {
  const t = I18n.t;
  const [isOpen, setOpen] = useState(false);
  const [wasOff] = useState(!sharing.isOn);
  const { isOn, mode, policy } = sharing;
  const isMaster = mode === 'master';
  return (
    <>
      <Rows>
        {wasOff ? (
          <SwitchRow
            title={t('sceneApply.netMllb')}
            note={t('sceneApply.netMllbNote')}
            value={isOn}
            onChange={(isChosen) => onChange({ isOn: isChosen })}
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
                onChange={(chosenMode) => onChange({ mode: chosenMode })}
                options={[
                  { value: 'weight', label: t('createNet.byWeight') },
                  { value: 'master', label: t('createNet.mainAndBackup') },
                ]}
              />
            </Field>
            <Field label={t('createNet.flowBalancePolicy')} help={t('createNet.baseSrcIpPolicyNote')}>
              <Segments
                value={policy}
                onChange={(chosenPolicy) => onChange({ policy: chosenPolicy })}
                options={[
                  { value: 'session', label: t('createNet.bySession') },
                  { value: 'sip', label: t('createNet.byDevice') },
                ]}
              />
            </Field>
          </Card>
          <WeightCard sharing={sharing} onChange={onChange} />
          {providers ? <ProviderRows sharing={sharing} providers={providers} onChange={onChange} /> : null}
        </>
      ) : null}
    </>
  );
}
